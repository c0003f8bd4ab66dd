import { sessionManager } from '@/core/session/session_manager';
import type { MeasurementDeviceModel } from '@/models/measurement_device.model';

/** The path of the picture of a device's model, or an empty text. The server asks for the session's fields with it. */
export function modelImagePath({ modelImage }: MeasurementDeviceModel, language: string): string {
  if (!modelImage) return '';
  const { profile, idInstitution } = sessionManager.credentials;
  const fields = { profile: profile ?? '', idInstitution: `[${idInstitution ?? ''}]`, language };
  return `${modelImage}&${new URLSearchParams(fields)}`;
}
