/** What a person did in a part of a night, by the number that the phone's health store gives it. */
export enum SleepStage {
  unknown = 0,
  awake = 1,
  sleeping = 2,
  outOfBed = 3,
  light = 4,
  deep = 5,
  rem = 6,
}

const stagesByText: Readonly<Partial<Record<string, SleepStage>>> = {
  AWAKE: SleepStage.awake,
  OUT_OF_BED: SleepStage.outOfBed,
  LIGHT: SleepStage.light,
  DEEP: SleepStage.deep,
  REM: SleepStage.rem,
  SLEEPING: SleepStage.sleeping,
};

export const SleepStageExtension = {
  /** From a sleep measurement's text, in capitals or not. */
  fromString: (text: string) => stagesByText[text.toUpperCase()] ?? SleepStage.unknown,
};
