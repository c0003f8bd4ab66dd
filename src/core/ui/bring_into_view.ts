/** As a `ref`: scrolls to what has just appeared. */
export const bringIntoView = (element: HTMLElement | null) => element?.scrollIntoView({ block: 'nearest' });
