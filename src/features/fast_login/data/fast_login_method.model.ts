import { flag, record } from '@/models/record';

export enum LoginMethodEnum {
  biometric = 'biometric',
  pattern = 'pattern',
  pin = 'pin',
}

const none = { biometric: false, pattern: false, pin: false };

/** How the person opens the application without a password. At most one way is on. */
export class FastLoginMethodModel extends record({ biometric: flag, pattern: flag, pin: flag }) {
  static readonly none = new FastLoginMethodModel(none);

  static formLocalValue(biometric: boolean, pattern: boolean, pin: boolean) {
    return new FastLoginMethodModel({ biometric, pattern, pin });
  }

  /** Switches the method over, or to the given value, and the other two off. */
  toggleMethod(method: LoginMethodEnum, { value = !this[method] } = {}) {
    return new FastLoginMethodModel({ ...none, [method]: value });
  }

  /** The one that is on. Where stored flags name several, the safest counts. */
  get selected(): LoginMethodEnum | undefined {
    return Object.values(LoginMethodEnum).find((method) => this[method]);
  }
}
