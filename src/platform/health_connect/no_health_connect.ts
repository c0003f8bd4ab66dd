import type { HealthConnect } from './health_connect';

const noAnswer = async () => null;

/** For a device without Health Connect, such as a browser. */
export const noHealthConnect: HealthConnect = {
  checkForHealthConnect: noAnswer,
  checkPermissionListNotEmpty: noAnswer,
  setPermissionsList: noAnswer,
  requestPermission: noAnswer,
  getGrantedPermissions: noAnswer,
  readMeasurements: noAnswer,
  revokeAllPermissions: noAnswer,
};
