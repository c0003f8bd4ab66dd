import { ViewState } from '@/core/domain/base_controller';
import { useLocalizations } from '@/core/domain/use_controller';
import { rootNavigator } from '@/core/navigation/navigator';
import { AppButtonWidget } from '@/core/ui/app_button.widget';
import { MessageType } from '@/core/ui/message_type';
import { ParameterSelectionDialog } from '@/core/ui/parameter_selection.dialog';
import { useOutcomeMessage } from '@/core/ui/use_outcome_message';
import { AppConstants } from '@/resources/app_constants';
import * as Utils from '@/utils/utils';
import { ActivityType } from '../data/activity_type.enum';
import type { AddActivitiesController } from '../domain/add_activities.controller';
import { activityTypeName } from './activity_type_name';

/** Says whether the phone is recording an exercise, and starts or ends that. */
export function ActivityHeaderWidget({ controller }: { controller: AddActivitiesController }) {
  const texts = useLocalizations();
  const tell = useOutcomeMessage();
  const { activityInProgressType: current, viewState } = controller;
  const ownTexts = current
    ? ({ status: 'activityInProgress', button: 'stop' } as const)
    : ({ status: 'noActivityInProgress', button: 'start' } as const);
  const status = texts.text(`activitiesTab.${ownTexts.status}`);

  async function stop() {
    if (await controller.stopActivity()) return;
    await tell(texts.text('activitiesTab.errorEnding'), MessageType.error);
  }

  async function start(kind: ActivityType) {
    if (await controller.startActivity(kind)) return;
    await tell(texts.text('activitiesTab.errorStarting'), MessageType.error);
  }

  const chooseKind = () =>
    rootNavigator.showDialog(() => (
      <ParameterSelectionDialog
        title={texts.text('activitiesTab.dialogTitle')}
        options={AppConstants.supportedActivityTypes.map((kind) => texts.text(`activityTypes.${kind}`))}
        onSelected={(index) =>
          void start(ActivityType[AppConstants.supportedActivityTypes[index]!]).catch(Utils.logFailure)
        }
      />
    ));

  return (
    <section className="grid justify-items-center gap-12 px-20 pt-12">
      <p className="text-center text-16" role="status">
        {current ? `${status}: ${activityTypeName(current, texts)}` : status}
      </p>
      <div className="w-140">
        <AppButtonWidget
          text={texts.text(`activitiesTab.${ownTexts.button}`)}
          enabled={viewState !== ViewState.busy}
          onTap={() => void (current ? stop() : chooseKind()).catch(Utils.logFailure)}
        />
      </div>
    </section>
  );
}
