/** The phone's screen as a whole. */
export interface Screen {
  lockPortrait(): Promise<void>;
  lockLandscape(): Promise<void>;
  /** The free directions of a video in full screen, until the portrait lock returns. */
  unlockOrientation(): Promise<void>;
  /** Answers the function that lets it sleep again. */
  keepOn(): Promise<() => void>;
  /** Ends the application, as far as the phone lets it. */
  closeApplication(): Promise<void>;
  /** Opens an address outside the application: a page, a mail, a call. */
  openUrl(url: string): Promise<boolean>;
}
