import DOMPurify from 'dompurify';
import { type MouseEvent, useMemo } from 'react';
import { platform } from '@/platform/platform';
import * as Utils from '@/utils/utils';

const rules = { USE_PROFILES: { html: true }, FORBID_TAGS: ['style', 'form'] };

/** Pages and mail: nothing else may open from a text. */
const opensOutside = /^(https?|mailto):/i;

const look = [
  '[&_h1]:font-bold [&_h1]:text-20 [&_h2]:font-bold [&_h2]:text-18 [&_h3]:font-bold',
  '[&_a]:text-readable-blue [&_a]:underline [&_ol]:list-decimal [&_ul]:list-disc [&_ol]:pl-20 [&_ul]:pl-20',
  '*:not-first:mt-12',
].join(' ');

/** Shows a text that the server sends as HTML. Nothing in it runs, and its links open outside the application. */
export function ServerHtml({ html }: { html: string }) {
  const safe = useMemo(() => DOMPurify.sanitize(html, rules), [html]);

  function openLink(event: MouseEvent) {
    const link = (event.target as Element).closest('a');
    if (!link) return;
    event.preventDefault();
    const address = link.getAttribute('href')?.trim() ?? '';
    if (opensOutside.test(address)) platform.screen.openUrl(address).catch(Utils.logFailure);
  }

  return (
    // biome-ignore lint/a11y: the links within have the focus and the keys.
    <div
      // The text can't be drawn over what lies around it.
      className={`contain-content wrap-anywhere ${look}`}
      onClick={openLink}
      // biome-ignore lint/security/noDangerouslySetInnerHtml: made safe above.
      dangerouslySetInnerHTML={{ __html: safe }}
    />
  );
}
