import { DialogCard } from './dialog_card';

interface TextDialogProps {
  title: string;
  text: string;
}

/** Shows a longer text. */
export const TextDialog = ({ title, text }: TextDialogProps) => (
  <DialogCard title={title} className="max-h-grown-340 min-h-100">
    <p className="overflow-y-auto px-20 pt-4 pb-30 whitespace-pre-line wrap-anywhere">{text}</p>
  </DialogCard>
);
