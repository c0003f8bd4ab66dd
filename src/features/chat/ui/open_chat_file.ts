import { appLocalizations } from '@/core/localization/app_localizations';
import { MessageType } from '@/core/ui/message_type';
import * as Utils from '@/utils/utils';
import type { ChatMessageModel } from '../data/chat_message.model';
import type { ChatController } from '../domain/chat.controller';

/** Leaves the file among the person's downloads. */
export async function openChatFile(message: ChatMessageModel, controller: ChatController) {
  if (await controller.saveFile(message)) return;
  await Utils.showMessageDialog(appLocalizations.text('homeScreen.genericErrorMsg'), MessageType.error);
}
