import { useEffect } from 'react';
import { useController, useLocalizations } from '@/core/domain/use_controller';
import { announce } from '@/core/ui/announcer';
import { AppButtonWidget } from '@/core/ui/app_button.widget';
import { MessageType } from '@/core/ui/message_type';
import { useOutcomeMessage } from '@/core/ui/use_outcome_message';
import type { GeofenceModel } from '@/models/geofence.model';
import * as Utils from '@/utils/utils';
import type { GeofenceDraft } from '../domain/geofence_draft';
import { RadiusSlider } from './radius_slider';
import { tellAboutArea } from './tell_about_area';

interface DrawingPanelProps {
  draft: GeofenceDraft;
  /** For whom the area is. */
  patientName: string | null;
  isSaving: boolean;
  setSaving: (isSaving: boolean) => void;
  /** Answers whether the area has been stored. */
  onSave: (geofence: GeofenceModel) => Promise<boolean>;
  onEnd: () => void;
}

/** Stands below the map while an area is drawn. What was drawn stays until it is stored. */
export function DrawingPanel(props: DrawingPanelProps) {
  const { draft, patientName, isSaving, setSaving, onSave, onEnd } = props;
  const texts = useLocalizations();
  const { isCircular, fence } = useController(draft);
  const instruction = texts.text(`geofenceScreen.${isCircular ? 'tapAndMove' : 'tapDrawPolygon'}`);
  useEffect(() => announce(instruction), [instruction]);
  const tellOutcome = useOutcomeMessage();
  const tell = (key: 'noCentre' | 'tooFewCorners' | 'saveError', type: MessageType) =>
    tellOutcome(texts.text(`geofenceScreen.${key}`), type, patientName);

  async function accept() {
    if (!fence) {
      onEnd();
      return tell(isCircular ? 'noCentre' : 'tooFewCorners', MessageType.alert);
    }
    if (draft.hasCrossingLines) {
      draft.clearCorners();
      return tellAboutArea('intersectingLinesNotAllowed');
    }
    if (draft.isOpen) return tell('tooFewCorners', MessageType.alert);
    setSaving(true);
    const isStored = await onSave(draft.toGeofence(fence, 'geofence'));
    setSaving(false);
    if (isStored) onEnd();
    else await tell('saveError', MessageType.error);
  }

  return (
    <section className="z-10 -mt-20 flex shrink-0 flex-col gap-8 rounded-t-20 bg-white px-20 pt-16 pb-safe-16 shadow-[0_0_12px_rgb(0_0_0/0.25)]">
      <h2 className="font-bold">{instruction}</h2>
      {isCircular && (
        <div inert={isSaving}>
          <RadiusSlider draft={draft} />
        </div>
      )}
      <div className="flex gap-12">
        <AppButtonWidget
          text={texts.text('geofenceScreen.cancel')}
          outlined
          enabled={!isSaving}
          onTap={onEnd}
        />
        <AppButtonWidget
          text={texts.text('geofenceScreen.accept')}
          isLoading={isSaving}
          onTap={() => void accept().catch(Utils.logFailure)}
        />
      </div>
    </section>
  );
}
