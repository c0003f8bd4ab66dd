import { useController, useLocalizations } from '@/core/domain/use_controller';
import { useRoute } from '@/core/navigation/route_context';
import { MessageType } from '@/core/ui/message_type';
import { QuickActionsPanel, TurningPlus } from '@/core/ui/quick_actions_panel';
import { useOutcomeMessage } from '@/core/ui/use_outcome_message';
import type { HomeScreenController } from '../domain/home_screen.controller';
import { quickActions } from './home_menu';

/** The panel over the add button: what the signed-in person can add. */
export function EndDrawer({ controller }: { controller: HomeScreenController }) {
  const texts = useLocalizations();
  const route = useRoute();
  const { isAskingForAppointment: isRunning } = useController(controller);
  const tell = useOutcomeMessage();

  async function requestAppointment() {
    const isSent = await controller.requestAppointment();
    await tell(
      texts.text(`requestAppointmentDialog.${isSent ? 'successMessage' : 'errorMessage'}`),
      isSent ? MessageType.success : MessageType.error,
    );
  }

  const header = (
    <>
      <h2 className="sr-only">{texts.text('homeScreen.add')}</h2>
      <button
        type="button"
        className="grid size-48 place-items-center rounded-48 bg-readable-blue text-white"
        aria-label={texts.text('core.close')}
        onClick={() => route.close()}
      >
        <TurningPlus isOpen={!route.isClosing} className="size-32" />
      </button>
    </>
  );
  return (
    <QuickActionsPanel actions={quickActions({ action: requestAppointment, isRunning })} header={header} />
  );
}
