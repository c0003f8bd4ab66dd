/**
 * As a `ref`: what has just appeared is read out, and the keyboard goes on from there. One function for all, so that
 * React calls it only then.
 */
export const takeFocus = (element: HTMLElement | null) => element?.focus({ preventScroll: true });
