import { BaseController, ViewState } from '@/core/domain/base_controller';
import { register } from '@/core/injection/get_it';
import { sessionManager } from '@/core/session/session_manager';
import { sameValue } from '@/models/record';
import type { BiometricKind } from '@/platform/biometrics/biometrics';
import { platform } from '@/platform/platform';
import * as Utils from '@/utils/utils';
import { pause } from '@/utils/waiting';
import { FastLoginMethodModel, LoginMethodEnum } from '../data/fast_login_method.model';

const emptyPin: readonly string[] = ['', '', '', ''];
/** So that the last dot is seen before the answer comes. */
const lastDigitShownMs = 400;

const storedMethod = () =>
  FastLoginMethodModel.formLocalValue(
    sessionManager.biometricsEnabled,
    sessionManager.patternEnabled,
    sessionManager.pinEnabled,
  );

/** Knows how the person opens the application without a password, sets that up and checks it on the phone. */
export class LocalAuthenticationController extends BaseController {
  availableBiometrics: readonly BiometricKind[] = [];
  /** What is chosen on the screen; it counts once it is confirmed and stored. */
  fastLoginMethod = storedMethod();

  /** The first drawing, while a pattern is being set up. */
  pattern: readonly number[] = [];
  patternError = false;
  patternConfirmStage = false;

  /** The first entry, while a PIN is being set up. */
  pin: string | null = null;
  pinDigits = emptyPin;
  pinIndex = 0;
  pinSuccess = false;
  pinError = false;
  pinConfirmStage = false;

  constructor() {
    super();
    this.endWithThis(sessionManager.onLogOut(() => this.resetFastLoginMethod()));
    this.getAvailableAuthMethods().catch(Utils.logFailure);
  }

  // The methods

  async getAvailableAuthMethods() {
    this.availableBiometrics = await platform.biometrics.getAvailableKinds();
    this.notifyListeners();
  }

  get isFingerprintAvailable() {
    return this.hasBiometrics('fingerprint', 'strong');
  }

  get isBiometricsAvailable() {
    return this.hasBiometrics('weak', 'face');
  }

  private hasBiometrics(...kinds: BiometricKind[]) {
    return kinds.some((kind) => this.availableBiometrics.includes(kind));
  }

  toggleFastLoginMethod(method: LoginMethodEnum) {
    this.fastLoginMethod = this.fastLoginMethod.toggleMethod(method);
    this.notifyListeners();
  }

  /** Goes back to the method that is stored, if any. */
  forgetChoice() {
    this.fastLoginMethod = storedMethod();
    this.notifyListeners();
  }

  resetFastLoginMethod() {
    this.fastLoginMethod = FastLoginMethodModel.none;
    this.notifyListeners();
  }

  /** Switches the method on that was just confirmed. False when the phone could not keep that. */
  async enableMethod(method: LoginMethodEnum): Promise<boolean> {
    this.setState(ViewState.busy);
    try {
      await this.toggleStoredMethod(method, { value: true });
    } catch (error) {
      Utils.logFailure(error);
      this.resetPinState();
      this.resetPatternState();
      this.forgetChoice();
      this.setState(ViewState.error);
      return false;
    }
    this.setState(ViewState.idle);
    return true;
  }

  /** Switches a method on, with the PIN or pattern just confirmed, or off. The other two are off in any case. */
  async toggleStoredMethod(method: LoginMethodEnum, { value = false } = {}) {
    this.fastLoginMethod = this.fastLoginMethod.toggleMethod(method, { value });
    // Whenever the phone gives out, no method is on whose secret isn't there: nobody could pass it.
    if (value) await this.storeSecret(method);
    await sessionManager.setBiometricsEnabled(this.fastLoginMethod.biometric);
    await sessionManager.setPatternEnabled(this.fastLoginMethod.pattern);
    await sessionManager.setPinEnabled(this.fastLoginMethod.pin);
    if (!value) await this.clearSecret(method);
    this.notifyListeners();
  }

  private async storeSecret(method: LoginMethodEnum) {
    if (method === LoginMethodEnum.pattern) await sessionManager.setPattern(this.pattern);
    if (method === LoginMethodEnum.pin) await sessionManager.setPin(this.pin!);
  }

  private async clearSecret(method: LoginMethodEnum) {
    if (method === LoginMethodEnum.pattern) await sessionManager.setPattern([]);
    if (method === LoginMethodEnum.pin) await sessionManager.setPin('');
  }

  // Biometrics

  /** Lets the phone check its user. The view state tells how that went. */
  async confirmBiometrics(reason: string): Promise<boolean> {
    this.setState(ViewState.busy);
    const isRecognised = await platform.biometrics.authenticate(reason).catch((error: unknown) => {
      Utils.logFailure(error);
      return false;
    });
    this.setState(isRecognised ? ViewState.idle : ViewState.error);
    return isRecognised;
  }

  // The pattern

  /** The last failure no longer counts as soon as a finger draws anew. */
  startPattern() {
    this.patternError = false;
    this.setState(ViewState.idle);
  }

  /** Takes the first drawing; the next one has to be the same. */
  setConfirmPattern(drawing: readonly number[]) {
    this.pattern = drawing;
    this.patternConfirmStage = true;
    this.patternError = false;
    this.notifyListeners();
  }

  checkPattern(drawing: readonly number[]) {
    return sameValue(drawing, this.pattern) || this.refusePattern();
  }

  checkStoredPattern(drawing: readonly number[]) {
    if (!sameValue(drawing, sessionManager.pattern)) return this.refusePattern();
    this.patternConfirmStage = true;
    return true;
  }

  private refusePattern(): false {
    this.patternError = true;
    this.notifyListeners();
    return false;
  }

  resetPatternState() {
    this.patternConfirmStage = false;
    this.patternError = false;
    this.pattern = [];
    this.setState(ViewState.idle);
  }

  // The PIN

  /** Four digits stand as they are until they have been judged. */
  get isPinComplete() {
    return this.pinIndex === this.pinDigits.length;
  }

  setCurrentPinDigit(digit: string) {
    if (this.isPinComplete) return;
    this.pinError = false;
    this.pinDigits = this.pinDigits.with(this.pinIndex, digit);
    this.pinIndex += 1;
    this.setState(ViewState.idle);
  }

  clearCurrentPin() {
    if (this.pinIndex === 0 || this.isPinComplete) return;
    this.pinIndex -= 1;
    this.pinDigits = this.pinDigits.with(this.pinIndex, '');
    this.notifyListeners();
  }

  clearPin() {
    this.pinDigits = emptyPin;
    this.pinIndex = 0;
    this.pinSuccess = false;
  }

  resetPinState() {
    this.pinError = false;
    this.pinConfirmStage = false;
    this.pin = null;
    this.clearPin();
    this.notifyListeners();
  }

  /** While a PIN is set up: keeps the first entry, and compares the second with it. */
  verifyPinDigit() {
    return this.judgePin((digits) => {
      if (this.pinConfirmStage) return this.comparePin(digits, this.pin);
      this.pinConfirmStage = true;
      this.pin = digits;
      this.clearPin();
    });
  }

  /** Compares what was typed with the PIN that opens the application. */
  verifyStoredPinDigit() {
    return this.judgePin((digits) => this.comparePin(digits, sessionManager.pin));
  }

  private async judgePin(judge: (digits: string) => void) {
    if (!this.isPinComplete) return;
    await pause(lastDigitShownMs);
    // The person has started over or left.
    if (!this.isPinComplete) return;
    judge(this.pinDigits.join(''));
    this.notifyListeners();
  }

  private comparePin(digits: string, expected: string | null) {
    this.pinSuccess = digits === expected;
    this.pinError = !this.pinSuccess;
    if (this.pinError) this.clearPin();
  }
}

register(LocalAuthenticationController, () => new LocalAuthenticationController());
