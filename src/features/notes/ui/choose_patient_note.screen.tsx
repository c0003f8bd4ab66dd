import { useState } from 'react';
import { Virtualizer } from 'virtua';
import { useLocalizations } from '@/core/domain/use_controller';
import { useRoute } from '@/core/navigation/route_context';
import { CircleAuthorizedImage } from '@/core/ui/authorized_image';
import { ChooseEntryScreen } from '@/core/ui/choose_entry.screen';
import { LoadingErrorMessage } from '@/core/ui/loading_error_message';
import type { PatientModel } from '@/models/patient.model';
import * as Utils from '@/utils/utils';

interface ChoosePatientNoteScreenProps {
  patients: readonly PatientModel[];
  /** The screen closes right after. */
  onSelected: (patient: PatientModel) => void;
}

/** Asks a carer about whom the note is. */
export function ChoosePatientNoteScreen({ patients, onSelected }: ChoosePatientNoteScreenProps) {
  const texts = useLocalizations();
  const route = useRoute();
  const [term, setTerm] = useState('');
  const found = patients.filter(({ name }) => Utils.isFound(term, name));

  function select(patient: PatientModel) {
    onSelected(patient);
    route.close();
  }

  return (
    <ChooseEntryScreen title={texts.text('addNoteScreen.patient')} searchTerm={term} onSearch={setTerm}>
      {found.length === 0 && (
        <LoadingErrorMessage message={texts.text('patientsTab.noPatientsFound')} topPadding={24} />
      )}
      <Virtualizer>
        {found.map((patient, index) => (
          <button
            key={patient.idEntity ?? -index}
            type="button"
            className="flex min-h-72 w-full items-center gap-12 border-main-blue/15 border-b bg-white px-20 py-8 text-left"
            onClick={() => select(patient)}
          >
            <CircleAuthorizedImage path={patient.imgUrl} size={48} />
            <span className="min-w-0">
              <b className="block wrap-anywhere">{patient.name}</b>
              <span className="block text-14 wrap-anywhere text-dark-blue/75">{patient.institutionName}</span>
            </span>
          </button>
        ))}
      </Virtualizer>
    </ChooseEntryScreen>
  );
}
