import type { AppLocalizations } from '@/core/localization/app_localizations';
import type { TextKey } from '@/core/localization/text_key';

/** Why nobody is signed in. */
export enum ErrorCode {
  emptyInputField = 'emptyInputField',
  networkError = 'networkError',
  unauthorized = 'unauthorized',
  other = 'other',
  unsupportedProfile = 'unsupportedProfile',
  captchaMissing = 'captchaMissing',
  entityNotActive = 'entityNotActive',
}

const messageKeys: Record<ErrorCode, TextKey> = {
  emptyInputField: 'loginScreen.emptyFieldErrorMessage',
  networkError: 'loginScreen.networkErrorMessage',
  unauthorized: 'loginScreen.unauthorizedErrorMessage',
  other: 'loginScreen.genericErrorMessage',
  unsupportedProfile: 'loginScreen.unsupportedProfileMessage',
  captchaMissing: 'loginScreen.captchaMissingMessage',
  entityNotActive: 'loginScreen.entityNotActive',
};

export const translateErrorCode = (code: ErrorCode, texts: AppLocalizations, serverInstance: string) =>
  texts.textWithVariables(messageKeys[code], { serverInstance });

/** The server says why it refused; "captcha_…" asks for a new captcha answer. */
export function errorCodeOf(statusCode: number, body: unknown): ErrorCode {
  if (statusCode === -1) return ErrorCode.networkError;
  if (statusCode === 401) return ErrorCode.unauthorized;
  const { error } = (statusCode === 400 && typeof body === 'object' && body ? body : {}) as {
    error?: unknown;
  };
  if (error === 'captcha_missing' || error === 'captcha_error') return ErrorCode.captchaMissing;
  if (error === 'entity_not_active') return ErrorCode.entityNotActive;
  return ErrorCode.other;
}
