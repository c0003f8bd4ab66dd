import { useState } from 'react';
import { Virtualizer } from 'virtua';
import { useLocalizations } from '@/core/domain/use_controller';
import { CircleAuthorizedImage } from '@/core/ui/authorized_image';
import { CheckSquare } from '@/core/ui/checkbox.widget';
import { CustomSearchBar } from '@/core/ui/custom_searchbar';
import { LoadingFailure } from '@/core/ui/loading_failure';
import { LoadingIndicator } from '@/core/ui/loading_indicator';
import * as Utils from '@/utils/utils';
import type { StepProps } from './add_task.screen';

/** For whom the task is. */
export function ChoosePatientScreen({ controller }: StepProps) {
  const texts = useLocalizations();
  const [term, setTerm] = useState('');
  const { patients, hasPatientsError, selectedPatientId } = controller;
  if (hasPatientsError)
    return <LoadingFailure onRetry={() => void controller.getPatients().catch(Utils.logFailure)} />;
  if (!patients) return <LoadingIndicator />;
  const found = patients.filter(({ name }) => Utils.isFound(term, name));
  return (
    <Virtualizer keepMounted={[0]}>
      <div key="head">
        <h2 className="pb-16 font-semibold text-16">{texts.text('addTaskScreen.choosePatients')}</h2>
        <CustomSearchBar
          hint={texts.text('contactScreen.searchHintText')}
          visible={patients.length > 0}
          initialText={term}
          onChanged={setTerm}
        />
        {found.length === 0 && <p className="pt-32 text-center">{texts.text('addTaskScreen.noPatients')}</p>}
      </div>
      {found.map(({ idEntity, name, imgUrl }) => (
        <PersonRow
          key={idEntity}
          name={name ?? ''}
          image={imgUrl}
          isSelected={idEntity === selectedPatientId}
          onTap={() => controller.selectPatient(idEntity)}
        />
      ))}
    </Virtualizer>
  );
}

/** Who carries the task out. */
export function ChooseExecutantScreen({ controller }: StepProps) {
  const texts = useLocalizations();
  const names = { patient: 'thePatient', myself: 'myself' } as const;
  return (
    <>
      <h2 className="pb-16 font-semibold text-16">{texts.text('addTaskScreen.chooseExecutants')}</h2>
      {(['patient', 'myself'] as const).map((executant) => (
        <PersonRow
          key={executant}
          name={texts.text(`addTaskScreen.${names[executant]}`)}
          image={controller.imageOf(executant)}
          isSelected={executant === controller.executant}
          onTap={() => controller.selectExecutant(executant)}
        />
      ))}
    </>
  );
}

interface PersonRowProps {
  name: string;
  image: string | null;
  isSelected: boolean;
  onTap: () => void;
}

const PersonRow = ({ name, image, isSelected, onTap }: PersonRowProps) => (
  // biome-ignore lint/a11y/noLabelWithoutControl: the square is the control.
  <label className="flex min-h-72 cursor-pointer items-center gap-12 border-main-blue/15 border-b font-bold text-16">
    <CheckSquare value={isSelected} onTap={onTap} />
    <CircleAuthorizedImage path={image} size={48} />
    {name}
  </label>
);
