import type { ReactNode } from 'react';
import { useLocalizations } from '@/core/domain/use_controller';
import { rootNavigator } from '@/core/navigation/navigator';
import { AppImage } from '@/core/ui/app_image';
import type { ImageAsset } from '@/resources/image_assets';
import * as Utils from '@/utils/utils';
import type { FullHistoryScreenController } from '../../domain/history/full_history.controller';
import { ChooseDataTypeDialog } from './choose_data_type.dialog';
import { ChooseHistoryDateDialog } from './choose_history_date.dialog';
import { FilterExecutantDialog } from './filter_executant.dialog';

/** What narrows a full history: the kinds of measurement, the days, and who has measured. */
export function FilterRow({ controller }: { controller: FullHistoryScreenController }) {
  const texts = useLocalizations();
  const { dataTypesToShow, hasDateFilter, startDate, endDate, executants, executantsToShow } = controller;
  return (
    <div className="mb-16 flex gap-8 overflow-x-auto border-main-blue/15 border-b px-20 py-8 [scrollbar-width:none]">
      <FilterSelector
        text={texts.text('fullHistoryScreen.content')}
        icon="assets/images/filter.svg"
        isSelected={dataTypesToShow.length > 0}
        options={dataTypesToShow.length}
        dialog={
          <ChooseDataTypeDialog
            selectedTypes={dataTypesToShow}
            onTypesSelected={(types) => void controller.setDataTypesToShow(types).catch(Utils.logFailure)}
          />
        }
      />
      <FilterSelector
        text={texts.text('fullHistoryScreen.date')}
        icon="assets/images/calendar.svg"
        isSelected={hasDateFilter}
        dialog={
          <ChooseHistoryDateDialog
            startDate={startDate}
            endDate={endDate}
            onDatesSelected={(start, end) => void controller.setDates(start, end).catch(Utils.logFailure)}
          />
        }
        isPanel
      />
      <FilterSelector
        text={texts.text('fullHistoryScreen.executant')}
        icon="assets/images/medic-avatar.svg"
        isSelected={executantsToShow.length > 0}
        options={executantsToShow.length}
        dialog={
          <FilterExecutantDialog
            executants={executants}
            selectedExecutants={executantsToShow}
            onExecutantsSelected={(chosen) => controller.setExecutantsToShow(chosen)}
          />
        }
      />
    </div>
  );
}

interface FilterSelectorProps {
  text: string;
  icon: ImageAsset;
  isSelected: boolean;
  /** How many are chosen, where that can be more than one. */
  options?: number;
  dialog: ReactNode;
  /** The dialog stands at the bottom of the screen. */
  isPanel?: boolean;
}

function FilterSelector({ text, icon, isSelected, options, dialog, isPanel }: FilterSelectorProps) {
  const choose = () =>
    void rootNavigator.showDialog(() => dialog, { transition: isPanel ? 'panel' : 'fade' });
  return (
    <button
      type="button"
      className={`flex min-h-48 shrink-0 items-center gap-8 rounded-24 px-16 font-semibold ${isSelected ? 'bg-dark-blue text-white' : 'bg-dark-blue/15'}`}
      onClick={choose}
    >
      <AppImage asset={icon} className="size-22" />
      {text}
      {isSelected && options !== undefined && ` (${options})`}
    </button>
  );
}
