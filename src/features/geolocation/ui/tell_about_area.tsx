import { useLocalizations } from '@/core/domain/use_controller';
import { rootNavigator } from '@/core/navigation/navigator';
import { useRoute } from '@/core/navigation/route_context';
import { AnswerButton, QuestionCard } from '@/core/ui/question_card';

/** A polygon whose sides cross is no area; what another carer has changed is not changed back. */
type Hindrance = 'intersectingLinesNotAllowed' | 'changedElsewhere';

/** Says why an area isn't stored, until the carer has read it. */
export const tellAboutArea = (hindrance: Hindrance) =>
  rootNavigator.showDialog(() => <HindranceDialog hindrance={hindrance} />);

function HindranceDialog({ hindrance }: { hindrance: Hindrance }) {
  const texts = useLocalizations();
  const route = useRoute();
  return (
    <QuestionCard question={texts.text(`geofenceScreen.${hindrance}`)} canClose={false}>
      <span />
      <AnswerButton text={texts.text('geofenceScreen.close')} isMain onTap={() => route.close()} />
    </QuestionCard>
  );
}
