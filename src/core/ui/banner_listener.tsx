import { type ReactElement, type ReactNode, useSyncExternalStore } from 'react';
import { CurrentStream } from '@/utils/event_stream';

/** What goes on whatever screen the person is on, such as a call: a strip above all of them, or null. */
export const banner = new CurrentStream<ReactElement | null>(null);

const subscribe = (onChange: () => void) => banner.listen(onChange);

/** While there is a banner, the screens begin below it. */
export function BannerListener({ children }: { children: ReactNode }) {
  const shown = useSyncExternalStore(subscribe, () => banner.value);
  return (
    <>
      {shown && <div className="fixed inset-x-0 top-0 h-40 [&~*]:top-40">{shown}</div>}
      {children}
    </>
  );
}
