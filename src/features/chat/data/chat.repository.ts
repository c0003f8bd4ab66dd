import { register } from '@/core/injection/get_it';
import type { AttachmentToSend } from '@/models/attachment_to_send.model';
import { SentAttachment } from '@/models/sent_attachment.model';
import { BaseRepository } from '@/network/base_repository';
import { dioClient } from '@/network/dio_client';

/** The files of chats. Everything else about them goes over the signalling. */
export class ChatRepository extends BaseRepository {
  /** Null when the server has not taken the file. */
  sendAttachment({ fileName, fileBase64 }: AttachmentToSend, idChat: number) {
    const work = async () => {
      const body = { idChat: String(idChat), fileName, fileBase64 };
      const response = await dioClient.post('/rest/WsDataManager/Attachment', { body });
      return SentAttachment.fromJson(response.dataOrFail('Error sending attachment'));
    };
    return this.attempt('sendAttachment', work, null);
  }
}

register(ChatRepository, () => new ChatRepository());
