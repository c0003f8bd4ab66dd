import { useState } from 'react';
import { useLocalizations } from '@/core/domain/use_controller';
import { CustomSearchBar } from '@/core/ui/custom_searchbar';
import { MeasurementConstants } from '@/resources/measurement_constants';
import * as Utils from '@/utils/utils';
import type { StepProps } from './add_task.screen';
import { ChoiceTile } from './choice_tile';

/** What the patient is to measure. */
export function ChooseMeasurementScreen({ controller }: StepProps) {
  const texts = useLocalizations();
  const [term, setTerm] = useState('');
  const found = controller.taskDefinitions.filter(({ taskName }) => Utils.isFound(term, taskName));
  return (
    <>
      <h2 className="pb-16 font-semibold text-16">{texts.text('addTaskScreen.chooseMeasurements')}</h2>
      <CustomSearchBar
        hint={texts.text('contactScreen.searchHintText')}
        visible
        initialText={term}
        onChanged={setTerm}
      />
      <div className="grid grid-cols-2 gap-16 pt-16">
        {found.map((definition) => (
          <ChoiceTile
            key={definition.idTaskDefinition}
            icon={MeasurementConstants.getIconFileName(definition.dataTypeGroupCode ?? '')}
            label={definition.taskName ?? ''}
            isSelected={definition === controller.definition}
            onTap={() => controller.setTaskDefinition(definition)}
          />
        ))}
      </div>
    </>
  );
}
