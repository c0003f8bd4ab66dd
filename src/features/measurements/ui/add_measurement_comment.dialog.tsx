import { useState } from 'react';
import { useLocalizations } from '@/core/domain/use_controller';
import { getIt } from '@/core/injection/get_it';
import { rootNavigator } from '@/core/navigation/navigator';
import { useRoute } from '@/core/navigation/route_context';
import { DialogButton } from '@/core/ui/dialog_button';
import { DialogCard } from '@/core/ui/dialog_card';
import { AddMeasurementController } from '../domain/add_measurement.controller';
import { NoteField } from './note_field';
import { useAddMeasurement } from './use_add_measurement';

export async function openAddMeasurementCommentDialog() {
  // The last note belongs to other measurements.
  getIt(AddMeasurementController).readings.setComment('');
  await rootNavigator.showDialog(() => <AddMeasurementCommentDialog />);
}

/** Writes one note for every measurement that is ticked for it, before they are sent. */
export function AddMeasurementCommentDialog() {
  const { readings } = useAddMeasurement();
  const texts = useLocalizations();
  const route = useRoute();
  const [count] = useState(readings.numMeasurementsSelectedToAddComment);
  const [initialText] = useState(
    (readings.isCommentShared && readings.firstMeasurementToAddComment?.comment) || '',
  );
  const note = texts.text('measurementScreen.note');

  function keep() {
    readings.applyComment();
    route.close();
  }

  return (
    <DialogCard title={count > 1 ? `${note} (${count})` : note} className="max-h-full">
      <NoteField label={note} initialText={initialText} onChanged={(text) => readings.setComment(text)} />
      <footer className="flex justify-end px-8">
        <DialogButton
          text={texts.text('measurementScreen.keepNote')}
          enabled={readings.comment !== ''}
          onTap={keep}
        />
      </footer>
    </DialogCard>
  );
}
