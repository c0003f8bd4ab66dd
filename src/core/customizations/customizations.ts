import { ConfigHolder } from '../configuration/config_holder';
import { sessionManager } from '../session/session_manager';

/** How the API addresses of one customer's deployments end: a setting of the build. */
const tarneloInstancePaths: string[] = JSON.parse(
  import.meta.env.VITE_TARNELO_PATHS || '["/tarnelo", "/qa-tarnelo"]',
);

/** What one customer's server instance offers differently. */
export const Customizations = {
  get isTarneloInstance() {
    const address = ConfigHolder.apiUrl.replace(/\/$/, '');
    return tarneloInstancePaths.some((path) => address.endsWith(path));
  },
  get allowPatientRequestAppointment() {
    return this.isTarneloInstance && sessionManager.hasProfile(['USR']);
  },
  get showContacts() {
    return !(this.isTarneloInstance && sessionManager.hasProfile(['USR']));
  },
  get showPatientNotes() {
    return !(this.isTarneloInstance && sessionManager.hasProfile(['ICT']));
  },
  get allowAppointmentDoneExternally() {
    return this.isTarneloInstance && sessionManager.hasProfile(['FCT']);
  },
  get showPatientGeolocation() {
    return !this.isTarneloInstance;
  },
};
