import { useRef, useState } from 'react';
import { useConnectivity } from '@/core/connectivity/use_connectivity';
import { useLocalizations } from '@/core/domain/use_controller';
import { useRoute } from '@/core/navigation/route_context';
import { sessionManager } from '@/core/session/session_manager';
import { DialogButton } from '@/core/ui/dialog_button';
import { DialogCard } from '@/core/ui/dialog_card';
import { LoadingIndicator } from '@/core/ui/loading_indicator';
import { MessageType } from '@/core/ui/message_type';
import { useOutcomeMessage } from '@/core/ui/use_outcome_message';
import type { MeasurementModel } from '@/models/measurement.model';
import { NoteField } from './note_field';
import { useAddMeasurement } from './use_add_measurement';

/** Shows the note of a measurement that the server holds. With a network it can be changed. */
export function MeasurementCommentDialog({ measurement }: { measurement: MeasurementModel }) {
  const controller = useAddMeasurement();
  const texts = useLocalizations();
  const tell = useOutcomeMessage();
  const route = useRoute();
  const hasConnectivity = useConnectivity();
  const field = useRef<HTMLTextAreaElement>(null);
  const [comment, setComment] = useState(measurement.comment ?? '');
  const [inEditMode, setInEditMode] = useState(false);
  const note = texts.text('measurementScreen.note');

  function edit() {
    setInEditMode(true);
    field.current!.focus();
  }
  async function keep() {
    const patientName = sessionManager.selectedPatient?.name;
    const isDone = await controller.editComment(comment, measurement);
    // What was typed stays, to be tried again.
    if (isDone) route.close();
    await tell(
      texts.text(`measurementScreen.${isDone ? 'successEditingNote' : 'errorEditingNote'}`),
      isDone ? MessageType.success : MessageType.error,
      patientName,
    );
  }

  return (
    <DialogCard title={note} className="max-h-full">
      <NoteField
        fieldRef={field}
        label={note}
        initialText={comment}
        enabled={inEditMode}
        onChanged={setComment}
      />
      <footer className="flex min-h-56 items-center justify-end px-8">
        {controller.isEditingComment ? (
          <LoadingIndicator size={24} className="px-16" />
        ) : (
          hasConnectivity && (
            <DialogButton
              text={texts.text(`measurementScreen.${inEditMode ? 'keepNote' : 'editNote'}`)}
              onTap={inEditMode ? keep : edit}
            />
          )
        )}
      </footer>
    </DialogCard>
  );
}
