/** The application itself, where no store brings it. */
export interface Updates {
  /** Keeps the whole application on the phone: it starts without a network, and hears of calls while it is closed. */
  install(): Promise<void>;
  /** Fetches a newer version and starts it. Answers false when there is none; fails when that can't be found out. */
  startNewest(): Promise<boolean>;
}
