import { useLocalizations } from '@/core/domain/use_controller';
import { DialogCard } from '@/core/ui/dialog_card';
import type { Attachment } from '@/models/attachment.model';

interface AttachmentListDialogProps {
  attachments: readonly Attachment[];
  /** Opens an attachment over the dialog, which stays. */
  onOpen: (attachment: Attachment) => void;
}

/** Lists the files of a note. */
export function AttachmentListDialog({ attachments, onOpen }: AttachmentListDialogProps) {
  const texts = useLocalizations();
  return (
    <DialogCard title={texts.text('clinicalDataScreen.attachments')} className="max-h-340 min-h-100">
      <ul className="overflow-y-auto pb-30">
        {attachments.map((attachment) => (
          <li key={attachment.idAttachment ?? attachment.url}>
            <button
              type="button"
              className="min-h-48 w-full px-20 py-8 text-left text-16 wrap-anywhere"
              onClick={() => onOpen(attachment)}
            >
              {attachment.name}
            </button>
          </li>
        ))}
      </ul>
    </DialogCard>
  );
}
