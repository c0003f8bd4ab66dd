import { useLocalizations } from '@/core/domain/use_controller';
import { rootNavigator } from '@/core/navigation/navigator';
import { useRoute } from '@/core/navigation/route_context';
import { AnswerButton, QuestionCard } from '@/core/ui/question_card';

/** Says that a polygon whose sides cross is no area. */
export const tellCrossingLines = () => rootNavigator.showDialog(() => <CrossingLinesDialog />);

function CrossingLinesDialog() {
  const texts = useLocalizations();
  const route = useRoute();
  return (
    <QuestionCard question={texts.text('geofenceScreen.intersectingLinesNotAllowed')} canClose={false}>
      <span />
      <AnswerButton text={texts.text('geofenceScreen.close')} isMain onTap={() => route.close()} />
    </QuestionCard>
  );
}
