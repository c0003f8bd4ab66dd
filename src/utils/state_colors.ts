import { AppColors, HexColor } from '@/resources/app_colors';

const byState = (good: HexColor, alert: HexColor, critical: HexColor) => (state: number) =>
  [good, alert][state] ?? critical;

// The state of a measurement or patient: 0 good, 1 alert, anything else critical.
export const getColorByState = byState(AppColors.goodGreen, AppColors.alertYellow, AppColors.errorRed);
export const getColor60ByState = byState(
  AppColors.goodGreen60,
  AppColors.alertYellow60,
  AppColors.errorRed60,
);
export const getColor15ByState = byState(
  AppColors.goodGreen15,
  AppColors.alertYellow15,
  AppColors.errorRed15,
);

/** The opaque colour that a translucent one shows over white. */
export function getEquivalentColorWithoutOpacity({ alpha, red, green, blue }: HexColor) {
  const overWhite = (channel: number) => Math.floor(255 + ((channel - 255) * alpha) / 255);
  return HexColor.fromChannels(255, overWhite(red), overWhite(green), overWhite(blue));
}
