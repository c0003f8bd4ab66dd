import { record, text } from '@/models/record';

/** Why a file or photo could not be chosen or sent. "chatScreen.error.…" words each code. */
export class PickerErrorModel extends record({ errorCode: text }) {
  static readonly unknown = new PickerErrorModel({ errorCode: 'unknown' });
  /** The server has not taken what was chosen. */
  static readonly unauthorized = new PickerErrorModel({ errorCode: 'unauthorized' });
  static readonly missingPermission = new PickerErrorModel({ errorCode: 'missingPermission' });

  /** Browsers say so when the person, or their settings, keep the camera or the files closed. */
  static fromException(error: unknown): PickerErrorModel {
    const isRefusal = error instanceof DOMException && error.name === 'NotAllowedError';
    return isRefusal ? PickerErrorModel.missingPermission : PickerErrorModel.unknown;
  }
}
