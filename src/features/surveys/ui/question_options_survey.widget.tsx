import { AppImage } from '@/core/ui/app_image';

interface QuestionOptionsSurveyWidgetProps {
  text: string;
  /** In design units. */
  textSize: number;
  /** Absent where nobody has chosen anything. */
  isSelected?: boolean;
  /** Without it the answer only shows. */
  onTap?: () => void;
  /** The question's own, so that the keyboard moves among its answers. */
  name?: string;
}

/** One possible answer of a question. */
export function QuestionOptionsSurveyWidget(props: QuestionOptionsSurveyWidgetProps) {
  const { text, textSize, isSelected, onTap, name } = props;
  const isChoice = isSelected !== undefined;
  const Box = isChoice ? 'label' : 'div';
  return (
    <Box
      className={`relative flex min-h-56 items-center justify-between gap-12 rounded-12 border px-16 py-12 leading-tight transition-colors has-focus-visible:outline-2 has-focus-visible:outline-dark-blue has-focus-visible:outline-offset-2 ${isSelected ? 'border-readable-blue bg-readable-blue font-semibold text-white' : 'border-main-blue/30 bg-white'} ${onTap ? 'cursor-pointer' : ''}`}
      style={{ fontSize: `calc(var(--unit) * var(--text-scale) * ${textSize})` }}
    >
      {isChoice && (
        <input
          type="radio"
          className="sr-only"
          name={name}
          checked={isSelected}
          disabled={!onTap}
          onChange={onTap}
        />
      )}
      {text}
      {isChoice && (
        <AppImage
          asset={isSelected ? 'assets/images/option-selected.svg' : 'assets/images/option-empty.svg'}
          className={`size-24 ${isSelected ? '' : 'text-main-blue/60'}`}
        />
      )}
    </Box>
  );
}
