import type { ReactNode } from 'react';
import { AppImage } from '@/core/ui/app_image';
import { CheckSquare } from '@/core/ui/checkbox.widget';
import type { AvailableSurveyModel } from '../data/available_survey.model';

interface ItemSurveyWidgetProps {
  survey: AvailableSurveyModel;
  onTap: () => void;
  /** Several can be chosen; otherwise a tap leads on. */
  isSelectable?: boolean;
  isSelected?: boolean;
}

/** A questionnaire as one row of the catalogue. */
export function ItemSurveyWidget(props: ItemSurveyWidgetProps) {
  const { survey, onTap, isSelectable = false, isSelected = false } = props;
  if (isSelectable) {
    return (
      // biome-ignore lint/a11y/noLabelWithoutControl: the square is the control.
      <label className={`${row} cursor-pointer`}>
        <CheckSquare value={isSelected} onTap={onTap} />
        <Description survey={survey} />
      </label>
    );
  }
  return (
    <button type="button" className={row} onClick={onTap}>
      <Description survey={survey} />
      <AppImage asset="assets/images/right-arrow.svg" className="size-24 text-readable-blue" />
    </button>
  );
}

const row =
  'flex min-h-72 w-full items-center gap-12 border-main-blue/30 border-b px-20 py-12 text-left leading-tight';

const Description = ({ survey: { title, category } }: { survey: AvailableSurveyModel }): ReactNode => (
  <>
    <AppImage asset="assets/images/questionnaire.svg" className="size-32 text-main-blue" />
    <span className="min-w-0 grow">
      <span className="block font-bold">{title}</span>
      {category && <span className="block text-14 text-dark-blue/75">#{category}</span>}
    </span>
  </>
);
