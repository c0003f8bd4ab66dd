import type { Plugin } from 'vite';

const styleSheet = /<link rel="stylesheet"[^>]*>/g;

/** Lets a browser paint the picture that the page itself holds without waiting for the styles, which load early. */
export const pictureFirst = (): Plugin => ({
  name: 'picture-first',
  transformIndexHtml: {
    order: 'post',
    handler(html) {
      if (!html.includes('/splash.svg')) return html;
      const styles = html.match(styleSheet)?.join('') ?? '';
      return html
        .replace(styleSheet, (link) => link.replace('rel="stylesheet"', 'rel="preload" as="style"'))
        .replace('</body>', () => `${styles}</body>`);
    },
  },
});
