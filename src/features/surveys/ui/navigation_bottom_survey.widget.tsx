import { useLocalizations } from '@/core/domain/use_controller';
import { AppButtonWidget } from '@/core/ui/app_button.widget';
import { RoundButton } from '@/core/ui/round_button';

interface NavigationBottomSurveyWidgetProps {
  showsBackArrow: boolean;
  onBack: () => void;
  buttonText: string;
  showsButton: boolean;
  onTap: () => void;
}

const emptySlot = <span className="size-48 shrink-0" />;

/** The way through a survey: back to the question before, and on. */
export function NavigationBottomSurveyWidget(props: NavigationBottomSurveyWidgetProps) {
  const { showsBackArrow, onBack, buttonText, showsButton, onTap } = props;
  const texts = useLocalizations();
  return (
    <footer className="flex min-h-80 shrink-0 items-center gap-16 px-20 pb-[env(safe-area-inset-bottom)]">
      {showsBackArrow ? (
        <RoundButton
          asset="assets/images/left-arrow.svg"
          label={texts.text('answerSurveyScreen.previousQuestion')}
          onTap={onBack}
        />
      ) : (
        emptySlot
      )}
      <div className="min-w-0 grow">{showsButton && <AppButtonWidget text={buttonText} onTap={onTap} />}</div>
      {emptySlot}
    </footer>
  );
}
