import { useLocalizations } from '@/core/domain/use_controller';
import { MultipleChoiceCard } from '@/core/ui/multiple_choice_card';

interface ChooseSurveyCategoryDialogProps {
  /** Receives the ticked categories when the person keeps them. */
  onSelected: (categories: readonly string[]) => void;
  selectedCategories: readonly string[];
  possibleCategories: readonly string[];
}

/** Asks which categories a list shows. */
export function ChooseSurveyCategoryDialog(props: ChooseSurveyCategoryDialogProps) {
  const { onSelected, selectedCategories, possibleCategories } = props;
  const texts = useLocalizations();
  return (
    <MultipleChoiceCard
      title={texts.text('assignSurveyScreen.category')}
      options={possibleCategories.map((category) => ({ value: category, label: category }))}
      initialValues={selectedCategories}
      keepText={texts.text('assignSurveyScreen.select')}
      onKeep={onSelected}
    />
  );
}
