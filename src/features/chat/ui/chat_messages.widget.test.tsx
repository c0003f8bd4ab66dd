import { expect, test } from 'vitest';
import { render } from 'vitest-browser-react';
import { ViewState } from '@/core/domain/base_controller';
import { supportedLanguages } from '@/core/localization/supported_languages';
import { translator } from '@/core/localization/translator';
import { ChatMessageModel } from '../data/chat_message.model';
import type { ChatController } from '../domain/chat.controller';
import { groupMessages } from '../domain/message_groups';
import { ChatMessagesWidget } from './chat_messages.widget';

const dates = ['2024-03-01T09:00', '2024-03-02T18:00', '2024-03-03T00:01', '2024-03-02T23:58'];
const messages = dates.map(
  (dateSend, index) =>
    new ChatMessageModel({ idChatMessage: index, dateSend, username: 'ana', message: `text ${index}` }),
);

const chatOf = (shown: ChatMessageModel[]) => {
  const chat: Partial<ChatController> = {
    viewState: ViewState.idle,
    messages: shown,
    shownMessages: shown,
    shownMessagesByDay: groupMessages(shown),
    searchTerm: '',
    isOutgoing: () => true,
    markRead: () => {},
    getChatMessages: () => {},
  };
  return <ChatMessagesWidget controller={chat as ChatController} />;
};

test('where a slow clock dates an answer to the day before, each message is still shown once', async () => {
  await translator.init(supportedLanguages.en);
  const { container, rerender } = await render(chatOf(messages.slice(1)));
  await rerender(chatOf(messages));
  expect(container.textContent?.match(/text \d/g)).toEqual(['text 0', 'text 1', 'text 2', 'text 3']);
});
