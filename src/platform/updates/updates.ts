/** Newer versions of the application, where no store brings them. */
export interface Updates {
  /** Fetches a newer version and starts it. Answers false when there is none; fails when that can't be found out. */
  startNewest(): Promise<boolean>;
}
