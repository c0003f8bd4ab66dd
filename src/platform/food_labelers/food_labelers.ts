export interface FoodLabelerOptions {
  /** How many names it may answer. */
  maxCount: number;
  /** How sure it has to be of a name, from 0 to 1. */
  confidenceThreshold: number;
}

/** Says what food a picture shows. */
export interface FoodLabeler {
  /** The names that fit, the best one first. */
  label(picture: Blob): Promise<readonly string[]>;
  close(): void;
}

/** A trained model that knows foods when it sees them. */
export interface FoodLabelers {
  /** Whether the phone has one. */
  readonly isSupported: boolean;
  /** It takes a lot of memory until it is closed. */
  open(options: FoodLabelerOptions): FoodLabeler;
}
