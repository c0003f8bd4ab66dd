import { type RefObject, useEffect } from 'react';
import type { RouteEntry } from './route_entry';

/**
 * What opens is read out: the focus goes to a page's heading as soon as that is there, and to a dialog as a whole. It
 * does so again when what had the focus has gone or was switched off. When something that lay above closes, it returns
 * to where it was.
 */
export function useFocus(frame: RefObject<HTMLDivElement | null>, entry: RouteEntry, isTop: boolean) {
  useEffect(() => {
    if (!isTop) return;
    const element = frame.current!;
    let focused: Element | null = element.contains(document.activeElement) ? document.activeElement : null;
    const follow = ({ target }: FocusEvent) => {
      focused = target as Element;
    };

    function settle() {
      if (entry.dialog) nameDialog(element);
      if (focused && element.contains(focused) && !focused.matches(':disabled')) return;
      // A page without a heading is still loading.
      const target = entry.dialog ? element : element.querySelector<HTMLElement>('h1, h2');
      if (target) target.tabIndex = -1;
      target?.focus({ preventScroll: true });
    }

    element.addEventListener('focusin', follow);
    if (!focused && entry.lastFocus instanceof HTMLElement) entry.lastFocus.focus({ preventScroll: true });
    settle();
    const observer = new MutationObserver(settle);
    observer.observe(element, { subtree: true, childList: true, attributeFilter: ['disabled'] });
    return () => {
      observer.disconnect();
      element.removeEventListener('focusin', follow);
    };
  }, [frame, entry, isTop]);
}

const texts = 'h1, h2, p';
const controls = ':is(button, input, textarea, [role=listbox]):not(header *)';
let lastId = 0;

/** A dialog is called by its heading. What stands below that is read too, unless something to use comes first. */
function nameDialog(dialog: HTMLElement) {
  const [name, text] = dialog.querySelectorAll(`${texts}, ${controls}`);
  label(dialog, 'aria-labelledby', name);
  label(dialog, 'aria-describedby', text);
}

function label(dialog: HTMLElement, relation: string, text: Element | undefined) {
  if (!text?.matches(texts)) return dialog.removeAttribute(relation);
  text.id ||= `dialog-text-${++lastId}`;
  dialog.setAttribute(relation, text.id);
}
