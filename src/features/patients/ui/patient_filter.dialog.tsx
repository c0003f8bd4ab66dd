import { useState } from 'react';
import { useLocalizations } from '@/core/domain/use_controller';
import type { TextKey } from '@/core/localization/text_key';
import { useRoute } from '@/core/navigation/route_context';
import { OptionList } from '@/core/ui/choice_card';
import { DialogButton } from '@/core/ui/dialog_button';
import { DialogCard } from '@/core/ui/dialog_card';
import { PatientFilter } from '../domain/patient_filter';

interface PatientFilterDialogProps {
  institutions: readonly string[];
  onFilterSelected: (filter: PatientFilter, institution: string | null) => void;
}

const filters: readonly { category: TextKey; options: readonly (readonly [TextKey, PatientFilter])[] }[] = [
  {
    category: 'patientsTab.healthState',
    options: [
      ['patientsTab.critical', PatientFilter.critical],
      ['patientsTab.alert', PatientFilter.alert],
      ['patientsTab.good', PatientFilter.good],
    ],
  },
  {
    category: 'patientsTab.pendingTasks',
    options: [
      ['patientsTab.withPendingTasks', PatientFilter.tasks],
      ['patientsTab.noPendingTasks', PatientFilter.noTasks],
    ],
  },
];

/** Asks first by what to filter, then for the value. */
export function PatientFilterDialog({ institutions, onFilterSelected }: PatientFilterDialogProps) {
  const texts = useLocalizations();
  const route = useRoute();
  const [category, setCategory] = useState(-1);
  const [option, setOption] = useState(-1);
  const [isShowingOptions, showOptions] = useState(false);

  const categories = [...filters.map((each) => each.category), 'patientsTab.institution' as const];
  const chosen = filters[category];
  const options = chosen ? chosen.options.map(([label]) => texts.text(label)) : institutions;

  function back() {
    setOption(-1);
    showOptions(false);
  }

  function select() {
    if (chosen) onFilterSelected(chosen.options[option]![1], null);
    else onFilterSelected(PatientFilter.institution, institutions[option]!);
    route.close();
  }

  return (
    <DialogCard title={texts.text('patientsTab.filterBy')} className="h-286">
      {isShowingOptions ? (
        <OptionList
          title={texts.text(categories[category]!)}
          options={options}
          chosen={option}
          onChoose={setOption}
        />
      ) : (
        <OptionList
          title={texts.text('patientsTab.filterBy')}
          options={categories.map((key) => texts.text(key))}
          chosen={category}
          onChoose={setCategory}
        />
      )}
      <footer className="flex min-h-64 shrink-0 items-center justify-around border-dark-blue/15 border-t">
        {isShowingOptions ? (
          <>
            <DialogButton text={texts.text('core.back')} icon="assets/images/left-arrow.svg" onTap={back} />
            <DialogButton
              text={texts.text('patientsTab.select')}
              icon="assets/images/check.svg"
              enabled={option !== -1}
              onTap={select}
            />
          </>
        ) : (
          <DialogButton
            text={texts.text('patientsTab.next')}
            icon="assets/images/right-arrow.svg"
            isIconLast
            enabled={category !== -1}
            onTap={() => showOptions(true)}
          />
        )}
      </footer>
    </DialogCard>
  );
}
