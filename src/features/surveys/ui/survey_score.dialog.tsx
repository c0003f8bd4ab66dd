import { ViewState } from '@/core/domain/base_controller';
import { useController, useLocalizations } from '@/core/domain/use_controller';
import { getIt } from '@/core/injection/get_it';
import { DialogCard } from '@/core/ui/dialog_card';
import { LoadingFailure } from '@/core/ui/loading_failure';
import { LoadingIndicator } from '@/core/ui/loading_indicator';
import { TurnArrow } from '@/core/ui/turn_arrow';
import { useSwipe } from '@/core/ui/use_swipe';
import type { HexColor } from '@/resources/app_colors';
import * as Utils from '@/utils/utils';
import type { SurveyModel } from '../data/survey.model';
import type { ScoreGraph } from '../domain/score_graph';
import { SurveyController } from '../domain/survey.controller';
import { ScoreChart } from './score_chart';

interface SurveyScoreDialogProps {
  /** Its score is marked among the others of the same questionnaire. */
  survey: SurveyModel;
  color: HexColor;
}

/** How a patient's scores in one questionnaire have gone; `buildGraphPoints` has prepared them. */
export function SurveyScoreDialog({ survey, color }: SurveyScoreDialogProps) {
  const controller = useController(getIt(SurveyController));
  const { scoreGraph: graph } = controller;
  const texts = useLocalizations();
  const retry = () => void controller.buildGraphPoints(survey.idQuiz).catch(Utils.logFailure);
  const swipe = useSwipe({
    onForward: () => graph.selectNextPeriod(),
    onBack: () => graph.selectPreviousPeriod(),
  });
  return (
    <DialogCard title={texts.text('patientSurveysTab.score')} className="min-h-300">
      {graph.viewState === ViewState.busy ? (
        <LoadingIndicator />
      ) : graph.viewState === ViewState.error ? (
        <LoadingFailure className="m-auto p-20" onRetry={retry} />
      ) : graph.graphPages.length > 0 ? (
        <>
          <PeriodSelector graph={graph} />
          <div className="p-12" {...swipe}>
            <ScoreChart
              key={graph.selectedPeriod}
              graph={graph}
              isMarked={({ idSession }) => idSession === survey.idSession}
              markColor={color}
            />
          </div>
        </>
      ) : (
        <p className="m-auto px-20 text-center">{texts.text('patientSurveysTab.noScores')}</p>
      )}
    </DialogCard>
  );
}

function PeriodSelector({ graph }: { graph: ScoreGraph }) {
  const texts = useLocalizations();
  const { graphPages, selectedPeriod } = graph;
  const page = graphPages[selectedPeriod]!;
  return (
    <div className="flex items-center justify-center gap-12">
      <TurnArrow
        isShown={selectedPeriod > 0}
        label={texts.text('patientSurveysTab.earlier')}
        onTap={() => graph.selectPreviousPeriod()}
      />
      <span className="min-w-150 text-center font-semibold text-readable-blue" aria-live="polite">
        {Utils.getPeriodSelectorString(page[0]!.dateSubmitted, page.at(-1)!.dateSubmitted, texts)}
      </span>
      <TurnArrow
        isShown={selectedPeriod < graphPages.length - 1}
        isForward
        label={texts.text('patientSurveysTab.later')}
        onTap={() => graph.selectNextPeriod()}
      />
    </div>
  );
}
