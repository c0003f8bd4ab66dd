import type { GoogleFit } from './google_fit';

const fail = async () => {
  throw new Error('This device has no Google Fit');
};

/** For a device without Google Fit, such as a browser. */
export const noGoogleFit: GoogleFit = {
  isAvailable: async () => false,
  requestAuthorization: fail,
  checkPermissions: fail,
  revokePermissions: fail,
  getActivities: fail,
  startActivity: fail,
  stopActivity: fail,
  getHealthData: fail,
  getTotalSteps: fail,
};
