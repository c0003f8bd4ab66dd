/** The design's sizes for drawings and gestures, which count in pixels. Classes carry the design's own numbers. */
export const BuildContextExtensions = {
  getSize: (designSize: number) =>
    designSize * Number.parseFloat(getComputedStyle(document.documentElement).getPropertyValue('--unit')),
};
