import { useLocalizations } from '@/core/domain/use_controller';

/** Says above a form's pale button what it waits for: "Still missing: Until". */
export function MissingFields({ labels }: { labels: readonly string[] }) {
  const texts = useLocalizations();
  if (labels.length === 0) return null;
  return (
    <p className="shrink-0 px-20 py-8 text-center text-14" aria-live="polite">
      {`${texts.text('addTaskScreen.missing')} ${labels.join(', ')}`}
    </p>
  );
}
