import { useLocalizations } from '@/core/domain/use_controller';
import { sessionManager } from '@/core/session/session_manager';
import { AppImage } from '@/core/ui/app_image';
import * as Utils from '@/utils/utils';
import { textColorByState } from './state_text_color';

/** The worst of the last measurements colours the whole picture: 0 good, 1 alert, 2 critical. */
export function HealthSummary({ state }: { state: number }) {
  const texts = useLocalizations();
  const overWhite = (color: ReturnType<typeof Utils.getColorByState>) =>
    Utils.getEquivalentColorWithoutOpacity(color).css;
  const shadow = overWhite(Utils.getColorByState(state).withOpacity(0.4));
  return (
    <div className="flex flex-col items-center px-20 pt-24 text-center">
      <span
        className="grid size-120 place-items-center rounded-120"
        style={{
          backgroundColor: overWhite(Utils.getColor60ByState(state)),
          boxShadow: `0 0 calc(var(--unit) * 16) ${shadow}`,
        }}
      >
        <AppImage asset="assets/images/health.svg" className="size-80 text-white/54" />
      </span>
      <h2 className={`pt-16 font-semibold text-20 ${textColorByState(state)}`}>
        {texts.text('healthTab.stayHealthy')}
      </h2>
      <p className="text-dark-blue/75">
        {texts.text(
          `healthTab.${sessionManager.selectedPatient ? 'patientHealthEvolution' : 'healthEvolution'}`,
        )}
      </p>
    </div>
  );
}
