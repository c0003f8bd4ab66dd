/** The profile codes that the application serves. */
export const supportedProfiles = ['USR', 'FCT', 'ICT', 'VOL', 'SUP', 'INS'] as const;

export type ProfileCode = (typeof supportedProfiles)[number];

export const isSupportedProfile = (code: string): code is ProfileCode =>
  (supportedProfiles as readonly string[]).includes(code);
