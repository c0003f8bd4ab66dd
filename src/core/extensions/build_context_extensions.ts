const shorterSide = () => {
  const { clientWidth, clientHeight } = document.documentElement;
  return Math.min(clientWidth, clientHeight);
};

/** The design's sizes for drawings and gestures, which count in pixels. Classes carry the design's own numbers. */
export const BuildContextExtensions = {
  get isTablet() {
    return shorterSide() > 550;
  },

  /** Screens are designed on a phone 360 units wide; a tablet shows them at two thirds. */
  getSize: (designSize: number) =>
    ((shorterSide() * designSize) / 360) * (BuildContextExtensions.isTablet ? 2 / 3 : 1),
};
