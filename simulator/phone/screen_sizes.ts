/** Whole screens in CSS pixels, with the phone's own bars. */
export const screenSizes = {
  phone: { label: 'Phone', width: 360, height: 764 },
  smallPhone: { label: 'Small phone', width: 320, height: 600 },
  largePhone: { label: 'Large phone', width: 412, height: 892 },
  tablet: { label: 'Tablet', width: 800, height: 1280 },
};

export type ScreenSize = keyof typeof screenSizes;
