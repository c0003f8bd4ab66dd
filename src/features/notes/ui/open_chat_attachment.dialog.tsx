import { useState } from 'react';
import { ViewState } from '@/core/domain/base_controller';
import { useController, useLocalizations } from '@/core/domain/use_controller';
import { rootNavigator } from '@/core/navigation/navigator';
import { useRoute } from '@/core/navigation/route_context';
import { DialogCard } from '@/core/ui/dialog_card';
import { LoadingLocalizedErrorMessage } from '@/core/ui/loading_error_message';
import { LoadingIndicator } from '@/core/ui/loading_indicator';
import type { Attachment } from '@/models/attachment.model';
import * as Utils from '@/utils/utils';
import { ChatAttachmentController } from '../domain/chat_attachment.controller';
import { NotesFunctions } from './notes_functions';

interface ChatAttachmentProps {
  attachment: Attachment;
  /** The user name of the one with whom the carer writes. */
  contactName: string | null;
}

/** What can be done with a file of a chat: look at it, or put it into a note. */
export function OpenChatAttachmentDialog(props: ChatAttachmentProps) {
  const { attachment } = props;
  return (
    <DialogCard title={attachment.name ?? ''} className="min-h-160 max-h-340">
      <Content {...props} />
    </DialogCard>
  );
}

function Content({ attachment, contactName }: ChatAttachmentProps) {
  const texts = useLocalizations();
  const route = useRoute();
  const controller = useController(useState(() => new ChatAttachmentController(attachment))[0]);
  if (controller.viewState === ViewState.busy) return <LoadingIndicator className="h-100" />;
  if (controller.viewState === ViewState.error) return <LoadingLocalizedErrorMessage topPadding={12} />;

  function open() {
    route.close();
    rootNavigator
      .pushNamed('/file_visualization_screen', { attachmentKey: attachment })
      .catch(Utils.logFailure);
  }

  async function createNote() {
    const file = await controller.download();
    // Who has closed the dialog meanwhile wants no note.
    if (!file || route.isClosing) return;
    route.close();
    await NotesFunctions.addNoteRouteGuard([file], contactName);
  }

  const action = (label: string, onTap: () => void) => (
    <button
      type="button"
      className="min-h-56 px-20 text-center font-semibold text-16 text-readable-blue active:bg-main-blue/15"
      onClick={onTap}
    >
      {label}
    </button>
  );

  return (
    <div className="flex flex-col pb-16">
      {action(texts.text('chatScreen.openAttachment'), open)}
      {action(texts.text('chatScreen.createNote'), () => void createNote().catch(Utils.logFailure))}
    </div>
  );
}
