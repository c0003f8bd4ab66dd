import { useLocalizations } from '@/core/domain/use_controller';
import { sessionManager } from '@/core/session/session_manager';

/** Above a list from which something is missing. Whoever is cared for learns whom to ask. */
export function IncompleteNotice({ className = '' }: { className?: string }) {
  const texts = useLocalizations();
  const { isPatient } = sessionManager;
  return (
    <p className={`px-20 text-center font-semibold text-16 ${className}`}>
      {texts.text('tasksTab.incomplete')}
      {isPatient && ` ${texts.text('tasksTab.askForMissing')}`}
    </p>
  );
}
