import { useLocalizations } from '@/core/domain/use_controller';
import { LoadingFailure } from '@/core/ui/loading_failure';
import { LoadingIndicator } from '@/core/ui/loading_indicator';
import { TaskCategoryEnum } from '@/models/task_category';
import * as Utils from '@/utils/utils';
import { categoryOf } from '../../domain/planning/add_task.controller';
import { categoryIcons } from '../category_icons';
import type { StepProps } from './add_task.screen';
import { ChoiceTile } from './choice_tile';

/** The first step: what the task is about. */
export function ChooseCategoryScreen({ controller }: StepProps) {
  const texts = useLocalizations();
  const { taskProperties, hasTaskPropertiesError, properties: chosen } = controller;
  if (hasTaskPropertiesError)
    return <LoadingFailure onRetry={() => void controller.getTaskProperties().catch(Utils.logFailure)} />;
  if (!taskProperties) return <LoadingIndicator />;
  return (
    <>
      <h2 className="pb-16 font-semibold text-16">{texts.text('addTaskScreen.category')}</h2>
      <div className="grid grid-cols-2 gap-16">
        {taskProperties.map((properties) => {
          const category = categoryOf(properties);
          const { idTaskCategory, categoryName } = properties.taskCategory ?? {};
          return (
            <ChoiceTile
              key={idTaskCategory}
              icon={categoryIcons[category]}
              label={
                category === TaskCategoryEnum.unknown
                  ? (categoryName ?? '')
                  : texts.text(`summaryTab.${category}`)
              }
              isSelected={properties === chosen}
              onTap={() => controller.setTaskCategory(properties)}
            />
          );
        })}
      </div>
    </>
  );
}
