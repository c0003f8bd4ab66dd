import { useState } from 'react';
import { useLocalizations } from '@/core/domain/use_controller';
import { useRoute } from '@/core/navigation/route_context';
import { ChooseEntryScreen } from '@/core/ui/choose_entry.screen';
import * as Utils from '@/utils/utils';
import type { TaskDefinitionModel } from '../../data/task_properties.model';

interface ChooseTaskNameScreenProps {
  definitions: readonly TaskDefinitionModel[];
  onSelected: (definition: TaskDefinitionModel) => void;
}

export const chooseTaskNameScreen =
  (definitions: readonly TaskDefinitionModel[], onSelected: (definition: TaskDefinitionModel) => void) =>
  () => <ChooseTaskNameScreen definitions={definitions} onSelected={onSelected} />;

/** Everything that can be asked for in one category. */
function ChooseTaskNameScreen({ definitions, onSelected }: ChooseTaskNameScreenProps) {
  const texts = useLocalizations();
  const route = useRoute();
  const [term, setTerm] = useState('');
  const found = definitions.filter(({ taskName }) => Utils.isFound(term, taskName));

  function select(definition: TaskDefinitionModel) {
    onSelected(definition);
    route.close();
  }

  return (
    <ChooseEntryScreen title={texts.text('addTaskScreen.selectTask')} searchTerm={term} onSearch={setTerm}>
      {found.length === 0 ? (
        <p className="pt-32 text-center">{texts.text('addTaskScreen.noTasksFound')}</p>
      ) : (
        <ul className="flex flex-col gap-4 py-4">
          {found.map((definition) => (
            <li key={definition.idTaskDefinition}>
              <button
                type="button"
                className="min-h-56 w-full bg-white px-20 py-8 text-left font-bold text-16"
                onClick={() => select(definition)}
              >
                <span className="line-clamp-2">{definition.taskName}</span>
              </button>
            </li>
          ))}
        </ul>
      )}
    </ChooseEntryScreen>
  );
}
