import { deviceInformationService } from '@/core/device_information/device_information_service';
import { translator } from '@/core/localization/translator';
import { CredentialsModel } from '@/models/credentials.model';
import { BaseRepository } from '@/network/base_repository';
import { dioClient } from '@/network/dio_client';
import type { NetworkResponseModel } from '@/network/network_response.model';

/** The server ends the session with these; any other failure of a refresh may pass. */
const refusals = [400, 401, 403];

async function sha256Hex(text: string) {
  const digest = await crypto.subtle.digest('SHA-256', new TextEncoder().encode(text));
  return [...new Uint8Array(digest)].map((byte) => byte.toString(16).padStart(2, '0')).join('');
}

export class AuthenticationRepository extends BaseRepository {
  /**
   * Answers the credentials, the server's refusal with its reason, or the error that kept it from answering. An
   * empty captcha answer is sent too: it tells the server that it may ask for one.
   */
  async login(
    password: string,
    username: string,
    captchaResponse?: string,
  ): Promise<CredentialsModel | NetworkResponseModel | Error> {
    try {
      const device = await deviceInformationService.getDeviceData();
      const response = await dioClient.post('/rest/AuthenticationService/OAuth/Token', {
        body: {
          username,
          password: await sha256Hex(password),
          manufacturer: device.manufacturer,
          model: device.model,
          androidVersion: device['version.release'] ?? '',
          serial: '-',
          language: translator.currentLanguage,
          ...(captchaResponse !== undefined && {
            gRecaptchaResponse: captchaResponse,
            gRecaptchaResponseFromWeb: 'true',
          }),
        },
        headers: { 'content-type': 'application/x-www-form-urlencoded' },
        useDefaultHeaders: false,
        useDefaultQueryParams: false,
      });
      if (response.isSuccess) return CredentialsModel.fromJson(response.data);
      this.printError(`Error logging in: status ${response.statusCode}`, 'login');
      return response;
    } catch (error) {
      this.printError(error, 'login');
      return error instanceof Error ? error : new Error(String(error));
    }
  }

  /** New tokens, "refused" when the server has ended the session, or null when it could not say. */
  refreshAccessToken(refreshToken: string): Promise<CredentialsModel | 'refused' | null> {
    const method = 'refreshAccessToken';
    const failure = 'Error refreshing access token';
    return this.attempt(
      method,
      async () => {
        const response = await dioClient.post('/rest/AuthenticationService/OAuth/Token/Refresh', {
          body: { refresh_token: refreshToken },
          useDefaultHeaders: false,
          useDefaultQueryParams: false,
        });
        if (refusals.includes(response.statusCode)) {
          this.printError(failure, method);
          return 'refused';
        }
        return CredentialsModel.fromJson(response.dataOrFail(failure));
      },
      null,
    );
  }
}

export const authenticationRepository = new AuthenticationRepository();
