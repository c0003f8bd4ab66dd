import type { WebViews } from './web_view';

/** The host serves the page and adds the channel to it. */
export const hostedWebViews: WebViews = {
  open: (url, channel) => ({
    source: `/web-view?${new URLSearchParams({ url, channel })}`,
    listen(frame, onMessage) {
      const receive = ({ source, data }: MessageEvent) => {
        if (source === frame.contentWindow && data?.webView === channel) onMessage(String(data.message));
      };
      addEventListener('message', receive);
      return () => removeEventListener('message', receive);
    },
  }),
};
