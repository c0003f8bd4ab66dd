import { useLocalizations } from '@/core/domain/use_controller';

/** Says what can be wrong with the dates above it. */
export function DateError() {
  const texts = useLocalizations();
  return (
    <p className="text-14 text-alert" role="alert">
      {texts.text('core.dateGenericError')}
    </p>
  );
}
