const twoDigits = (byte: number) => byte.toString(16).padStart(2, '0').toUpperCase();

/** A colour from a hex text: "#RRGGBB", or "#AARRGGBB" with the alpha first. */
export class HexColor {
  readonly alpha: number;
  readonly red: number;
  readonly green: number;
  readonly blue: number;

  constructor(hexText: string) {
    const digits = hexText.replaceAll('#', '');
    const value = Number.parseInt(digits.length === 6 ? `FF${digits}` : digits, 16);
    [this.alpha, this.red, this.green, this.blue] = [24, 16, 8, 0].map((shift) => (value >>> shift) & 0xff);
  }

  static fromChannels(alpha: number, red: number, green: number, blue: number) {
    return new HexColor([alpha, red, green, blue].map(twoDigits).join(''));
  }

  withOpacity(opacity: number) {
    return HexColor.fromChannels(Math.round(255 * opacity), this.red, this.green, this.blue);
  }

  /** As styles and drawings take it: the alpha comes last there. */
  get css() {
    return `#${[this.red, this.green, this.blue, this.alpha].map(twoDigits).join('')}`;
  }
}

const mainBlue = new HexColor('#009EBB');
const darkBlue = new HexColor('#00445E');
const errorRed = new HexColor('#E43434');
const alertYellow = new HexColor('#F0A132');
const goodGreen = new HexColor('#009E4A');
const allergyYellow = new HexColor('#E3C800');
const white = new HexColor('#FFFFFF');
const black = new HexColor('#000000');

/**
 * The palette, for drawings and for colours chosen by a value. Classes name the same colours
 * (`bg-main-blue/15`); the theme in app.css repeats the opaque ones.
 */
export const AppColors = {
  mainBlue,
  mainBlue10: mainBlue.withOpacity(0.1),
  mainBlue15: mainBlue.withOpacity(0.15),
  mainBlue25: mainBlue.withOpacity(0.25),
  mainBlue30: mainBlue.withOpacity(0.3),
  mainBlue45: mainBlue.withOpacity(0.45),
  mainBlue50: mainBlue.withOpacity(0.5),
  mainBlue60: mainBlue.withOpacity(0.6),
  mainBlue70: mainBlue.withOpacity(0.7),
  mainBlue85: mainBlue.withOpacity(0.85),
  secondaryBlue: new HexColor('#009EBA'),
  darkBlue,
  darkBlue5: darkBlue.withOpacity(0.05),
  darkBlue10: darkBlue.withOpacity(0.1),
  darkBlue15: darkBlue.withOpacity(0.15),
  darkBlue25: darkBlue.withOpacity(0.25),
  darkBlue30: darkBlue.withOpacity(0.3),
  darkBlue40: darkBlue.withOpacity(0.4),
  darkBlue50: darkBlue.withOpacity(0.5),
  darkBlue60: darkBlue.withOpacity(0.6),
  darkBlue75: darkBlue.withOpacity(0.75),

  errorRed,
  errorRed15: errorRed.withOpacity(0.15),
  errorRed60: errorRed.withOpacity(0.6),
  errorRed75: errorRed.withOpacity(0.75),
  errorRed80: errorRed.withOpacity(0.8),
  errorRed85: errorRed.withOpacity(0.85),
  alertYellow,
  alertYellow15: alertYellow.withOpacity(0.15),
  alertYellow60: alertYellow.withOpacity(0.6),
  alertYellow80: alertYellow.withOpacity(0.8),
  goodGreen,
  goodGreen15: goodGreen.withOpacity(0.15),
  goodGreen60: goodGreen.withOpacity(0.6),
  goodGreen85: goodGreen.withOpacity(0.85),
  alert: new HexColor('#CC2D2D'),
  success: new HexColor('#4CAF50'),

  allergyYellow,
  allergyYellow15: allergyYellow.withOpacity(0.15),
  customGreen: new HexColor('#40A088'),
  measurementPink: new HexColor('#DBA7A7'),
  medicationPurple: new HexColor('#9A91AC'),
  appointmentBlue: new HexColor('#4C96C1'),
  reminderOrange: new HexColor('#D99F87'),

  aux6: new HexColor('#E3C800'),
  altDarkBlue: new HexColor('#006F8B'),
  countdownDarkBlue: new HexColor('#006F8B'),
  altBlack: new HexColor('#001D34'),
  altBlack10: new HexColor('#20001D34'),
  backgroundMain: new HexColor('#E6F5F8'),
  borderGrey: new HexColor('#EDEDED'),
  white95: white.withOpacity(0.95),
  white15: white.withOpacity(0.15),
  black20: black.withOpacity(0.2),
  black30: new HexColor('#4C000000'),
  black80: black.withOpacity(0.8),
  iconNotificationBackground: new HexColor('#009DBB'),
} as const;
