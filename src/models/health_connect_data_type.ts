/** What Health Connect is asked for, by the names of its records. */
export enum DataType {
  bloodGlucose = 'BloodGlucoseRecord',
  oxygenSaturation = 'OxygenSaturationRecord',
  bloodPressure = 'BloodPressureRecord',
  sleepSession = 'SleepSessionRecord',
  sleepStage = 'SleepStageRecord',
  weight = 'WeightRecord',
  bodyFat = 'BodyFatRecord',
  basalMetabolicRate = 'BasalMetabolicRateRecord',
}
