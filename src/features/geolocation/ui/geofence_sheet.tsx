import { useState } from 'react';
import { useLocalizations } from '@/core/domain/use_controller';
import { rootNavigator } from '@/core/navigation/navigator';
import { useRoute } from '@/core/navigation/route_context';
import { AppButtonWidget } from '@/core/ui/app_button.widget';
import { MessageType } from '@/core/ui/message_type';
import { AnswerButton, QuestionCard } from '@/core/ui/question_card';
import { useOutcomeMessage } from '@/core/ui/use_outcome_message';
import type { GeofenceModel } from '@/models/geofence.model';
import * as Utils from '@/utils/utils';
import type { PatientGeolocationController } from '../domain/patient_geolocation.controller';
import { openGeofenceEditor } from './geofence_edit_modal';

interface GeofenceSheetProps {
  geofence: GeofenceModel;
  controller: PatientGeolocationController;
}

/** What can be done with a stored area. */
export const openGeofence = (props: GeofenceSheetProps) =>
  rootNavigator.showDialog(() => <GeofenceSheet {...props} />, { transition: 'panel' });

function GeofenceSheet({ geofence, controller }: GeofenceSheetProps) {
  const texts = useLocalizations();
  const route = useRoute();

  function edit() {
    route.close();
    openGeofenceEditor(geofence, controller).catch(Utils.logFailure);
  }
  async function askToDelete() {
    await rootNavigator.showDialog(() => <DeletionDialog geofence={geofence} controller={controller} />);
    route.close();
  }

  return (
    <section className="absolute inset-x-0 bottom-0 flex flex-col gap-20 rounded-t-30 bg-white px-20 pt-24 pb-safe-24">
      <h2 className="text-center font-bold text-18 wrap-anywhere">{geofence.name}</h2>
      <div className="flex gap-12">
        <AppButtonWidget
          text={texts.text('geofenceScreen.delete')}
          outlined
          onTap={() => void askToDelete().catch(Utils.logFailure)}
        />
        <AppButtonWidget text={texts.text('geofenceScreen.edit')} onTap={edit} />
      </div>
    </section>
  );
}

function DeletionDialog({ geofence, controller }: GeofenceSheetProps) {
  const texts = useLocalizations();
  const tell = useOutcomeMessage();
  const route = useRoute();
  const [isBusy, setBusy] = useState(false);

  async function remove() {
    setBusy(true);
    const isDeleted = await controller.deleteGeofence(geofence);
    route.close();
    if (isDeleted) return;
    await tell(texts.text('geofenceScreen.deleteError'), MessageType.error, controller.patientName);
  }

  return (
    <QuestionCard question={texts.text('geofenceScreen.sureDelete')} canClose={false} isBusy={isBusy}>
      <AnswerButton text={texts.text('geofenceScreen.noBack')} onTap={() => route.close()} />
      <AnswerButton
        text={texts.text('geofenceScreen.yes')}
        isMain
        onTap={() => void remove().catch(Utils.logFailure)}
      />
    </QuestionCard>
  );
}
