import type { ErrorReport } from '@/models/error_report.model';
import { text } from '@/models/record';
import { BaseRepository } from '@/network/base_repository';
import { dioClient } from '@/network/dio_client';

export class MiscellaneousRepository extends BaseRepository {
  sendErrorReport(report: ErrorReport) {
    return this.succeeds('sendErrorReport', async () => {
      const body = report.toJson();
      const response = await dioClient.post('/rest/FeedbackManager/MobileReport', {
        body,
        contentType: 'json',
      });
      response.dataOrFail('Error sending error report');
    });
  }

  /** The file at a whole address. */
  getFile(url: string): Promise<Uint8Array | null> {
    const work = async () => {
      const response = await dioClient.get(url, { responseType: 'bytes' });
      return response.dataOrFail('Error getting file') as Uint8Array;
    };
    return this.attempt('getFile', work, null);
  }

  /** The text at a whole address. */
  getTextFile(url: string): Promise<string | null> {
    const work = async () => {
      const response = await dioClient.get(url);
      return text.read(response.dataOrFail('Error getting text file'));
    };
    return this.attempt('getTextFile', work, null);
  }
}

export const miscellaneousRepository = new MiscellaneousRepository();
