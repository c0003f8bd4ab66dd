import { useLocalizations } from '@/core/domain/use_controller';
import { StringExtension } from '@/core/extensions/string_extension';
import type { AppLocalizations } from '@/core/localization/app_localizations';
import { rootNavigator } from '@/core/navigation/navigator';
import { AppImage } from '@/core/ui/app_image';
import { ChoiceCard } from '@/core/ui/choice_card';
import type { TaskController } from '../domain/task.controller';
import { TaskFilter } from '../domain/task_filter';

const filters = [TaskFilter.patient, TaskFilter.self, TaskFilter.other] as const;

const nameOf = (filter: (typeof filters)[number], texts: AppLocalizations) =>
  StringExtension.capitalized(texts.text(`tasksTab.${filter}`));

/** Lets a carer see only the tasks of those who carry them out. */
export function FilterTasks({ controller }: { controller: TaskController }) {
  const texts = useLocalizations();
  const { isFiltered, taskFilter } = controller;
  const label =
    taskFilter === TaskFilter.none ? texts.text('patientsTab.filterBy') : nameOf(taskFilter, texts);

  const choose = () => rootNavigator.showDialog(() => <ChooseTaskFilterDialog controller={controller} />);

  return (
    <div className="flex items-center justify-between">
      <button
        type="button"
        className={`flex min-h-48 items-center gap-8 rounded-24 px-16 font-semibold text-16 ${isFiltered ? 'bg-dark-blue text-white' : 'bg-dark-blue/15'}`}
        onClick={choose}
      >
        <AppImage asset="assets/images/filter.svg" className="size-22" />
        {label}
      </button>
      <button
        type="button"
        className="min-h-48 px-12 text-16 text-readable-blue disabled:text-dark-blue/60"
        disabled={!isFiltered}
        onClick={() => controller.setTaskFilter(TaskFilter.none)}
      >
        {texts.text('patientsTab.clear')}
      </button>
    </div>
  );
}

function ChooseTaskFilterDialog({ controller }: { controller: TaskController }) {
  const texts = useLocalizations();
  return (
    <ChoiceCard
      title={texts.text('tasksTab.executor')}
      options={filters.map((filter) => nameOf(filter, texts))}
      initialIndex={(filters as readonly TaskFilter[]).indexOf(controller.taskFilter)}
      onKeep={(index) => controller.setTaskFilter(filters[index])}
      className="max-h-280"
    />
  );
}
