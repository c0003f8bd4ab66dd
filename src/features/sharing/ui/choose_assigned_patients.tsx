import { useLocalizations } from '@/core/domain/use_controller';
import { CustomSearchBar } from '@/core/ui/custom_searchbar';
import { LoadingFailure } from '@/core/ui/loading_failure';
import { LoadingIndicator } from '@/core/ui/loading_indicator';
import { ItemPatientWidget, ItemType } from '@/features/patients/ui/item_patient.widget';
import * as Utils from '@/utils/utils';
import type { PatientChoiceController } from '../domain/patient_choice.controller';
import { FoundList } from './catalogue';

interface ChooseAssignedPatientsProps {
  controller: PatientChoiceController;
  /** Whose texts are shown. */
  screen: 'assignSurveyScreen' | 'assignHelpVideoScreen';
}

/** The step in which patients are chosen for a survey or a help video. */
export function ChooseAssignedPatients({ controller, screen }: ChooseAssignedPatientsProps) {
  const texts = useLocalizations();
  if (controller.isLoadingPatients) return <LoadingIndicator />;
  if (controller.hasPatientsError) {
    return (
      <div className="grow">
        <LoadingFailure onRetry={() => void controller.getUnassignedPatients().catch(Utils.logFailure)} />
      </div>
    );
  }
  const rows = controller.filteredPatients.map((patient) => (
    <ItemPatientWidget
      key={patient.idEntity}
      name={patient.name ?? ''}
      subtitle={patient.institutionName ?? ''}
      subtitleSize={16}
      imageUrl={patient.imgUrl}
      itemType={ItemType.check}
      isChecked={controller.isPatientSelected(patient)}
      onTap={() => controller.toggleSelectedPatient(patient)}
    />
  ));
  return (
    <>
      <div className="shrink-0 px-20 pt-8 pb-16">
        <CustomSearchBar
          hint={texts.text(`${screen}.search`)}
          visible
          initialText={controller.patientSearchTerm}
          onChanged={(term) => controller.setPatientSearchTerm(term)}
        />
      </div>
      <FoundList items={rows} emptyText={texts.text(`${screen}.noPatients`)} />
    </>
  );
}
