/** A number that the Bluetooth standard assigns, or that a maker uses as if it were one. */
const assigned = (number: string) => `0000${number}-0000-1000-8000-00805f9b34fb`;

/** The fitness bands' maker counts on a base of its own, which a scale of the same maker uses too. */
const ofBands = (number: string) => `0000${number}-0000-3512-2118-0009af100700`;

/** The services and characteristics of the medical devices, as full UUIDs in lower case. */
export const UuidHandler = {
  alphamedService: assigned('fff0'),
  alphamedCharacteristic: assigned('fff1'),
  aojService: assigned('ffe0'),
  aojControlCharacteristic: assigned('ffe1'),
  berrymedBM1000cService: '49535343-fe7d-4ae5-8fa9-9fafd205e455',
  berrymedBM1000cCharacteristic: '49535343-1e4d-4bd9-ba61-23c647249616',
  biolandService: assigned('1000'),
  biolandControlCharacteristic: assigned('1001'),
  biolandCharacteristic: assigned('1002'),
  foraControlService: '00001523-1212-efde-1523-785feabcd123',
  foraControlCharacteristic: '00001524-1212-efde-1523-785feabcd123',
  thermometerService: assigned('1809'),
  thermometerCharacteristic: assigned('2a1c'),
  bloodPressureService: assigned('1810'),
  bloodPressureCharacteristic: assigned('2a35'),
  gimaPC80BService: assigned('fff0'),
  gimaPC80BReadCharacteristic: assigned('fff1'),
  gimaPC80BWriteCharacteristic: assigned('fff2'),
  jpdService: assigned('fff0'),
  jpdCharacteristic: assigned('fff3'),
  lepuService: '6e400001-b5a3-f393-e0a9-e50e24dcca9e',
  lepuCharacteristic: '6e400003-b5a3-f393-e0a9-e50e24dcca9e',
  pulseOxymeterService: assigned('1822'),
  pulseOxymeterContinuousCharacteristic: assigned('2a5f'),
  bodyCompositionService: assigned('181b'),
  bodyCompositionHistoryCharacteristic: ofBands('2a2f'),
  miBandService: assigned('fee0'),
  miBand2Service: assigned('fee1'),
  miBand2Auth: ofBands('0009'),
  miBand2ActivityMetadata: ofBands('0004'),
  miBand2ActivityData: ofBands('0005'),
  miBand2UserSettings: ofBands('0008'),
  miBand2CurrentTime: assigned('2a2b'),
  heartRateService: assigned('180d'),
  heartRateControlPointCharacteristic: assigned('2a39'),
  miBand6ChunkedWrite: ofBands('0016'),
  miBand6ChunkedRead: ofBands('0017'),
  deviceInformation: assigned('180a'),
  softwareRevisionCharacteristic: assigned('2a28'),
  hardwareRevisionCharacteristic: assigned('2a27'),
  miBand8Service: assigned('fe95'),
  miBand8CommandReadCharacteristic: assigned('0051'),
  miBand8CommandWriteCharacteristic: assigned('0052'),
  miBand8ActivityDataCharacteristic: assigned('0053'),
  miBand8DataUploadCharacteristic: assigned('0055'),
};

/** Everything that a device can be asked for. */
export const allServices = Object.entries(UuidHandler)
  .filter(([name]) => name.endsWith('Service') || name === 'deviceInformation')
  .map(([, uuid]) => uuid);
