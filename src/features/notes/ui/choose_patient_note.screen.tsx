import { useState } from 'react';
import { Virtualizer } from 'virtua';
import { useLocalizations } from '@/core/domain/use_controller';
import { useRoute } from '@/core/navigation/route_context';
import { CircleAuthorizedImage } from '@/core/ui/authorized_image';
import { BackButtonAppBarWidget, CustomAppBarWidget } from '@/core/ui/custom_app_bar.widget';
import { CustomSearchBar } from '@/core/ui/custom_searchbar';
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
    <main className="flex h-full flex-col bg-white">
      <CustomAppBarWidget title={texts.text('addNoteScreen.patient')} leading={<BackButtonAppBarWidget />} />
      <div className="px-20 py-12">
        <CustomSearchBar
          hint={texts.text('chooseDiseaseScreen.search')}
          visible
          initialText={term}
          onChanged={setTerm}
        />
      </div>
      <div className="min-h-0 grow overflow-y-auto">
        {found.length === 0 && (
          <LoadingErrorMessage message={texts.text('patientsTab.noPatientsFound')} topPadding={24} />
        )}
        <Virtualizer>
          {found.map((patient, index) => (
            <button
              key={patient.idEntity ?? -index}
              type="button"
              className="flex min-h-72 w-full items-center gap-12 border-main-blue/15 border-b px-20 py-8 text-left"
              onClick={() => select(patient)}
            >
              <CircleAuthorizedImage path={patient.imgUrl} size={48} />
              <span className="min-w-0">
                <b className="block wrap-anywhere">{patient.name}</b>
                <span className="block text-14 wrap-anywhere text-dark-blue/75">
                  {patient.institutionName}
                </span>
              </span>
            </button>
          ))}
        </Virtualizer>
      </div>
    </main>
  );
}
