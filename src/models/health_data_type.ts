/** What the phone's health store can hold. */
export enum HealthDataType {
  activeEnergyBurned = 'activeEnergyBurned',
  bloodGlucose = 'bloodGlucose',
  bloodOxygen = 'bloodOxygen',
  bloodPressureDiastolic = 'bloodPressureDiastolic',
  bloodPressureSystolic = 'bloodPressureSystolic',
  bodyFatPercentage = 'bodyFatPercentage',
  bodyTemperature = 'bodyTemperature',
  heartRate = 'heartRate',
  weight = 'weight',
  steps = 'steps',
  sleepAsleep = 'sleepAsleep',
  sleepAwake = 'sleepAwake',
}
