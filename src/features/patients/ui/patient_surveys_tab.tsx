import { useState } from 'react';
import { ViewState } from '@/core/domain/base_controller';
import { useController, useLocalizations } from '@/core/domain/use_controller';
import { getIt } from '@/core/injection/get_it';
import { CustomSearchBar } from '@/core/ui/custom_searchbar';
import { LoadingErrorMessage } from '@/core/ui/loading_error_message';
import { LoadingFailure } from '@/core/ui/loading_failure';
import { LoadingIndicator } from '@/core/ui/loading_indicator';
import { PullToRefresh } from '@/core/ui/pull_to_refresh';
import { useWhenVisible } from '@/core/ui/use_when_visible';
import { SurveyController } from '@/features/surveys/domain/survey.controller';
import * as Utils from '@/utils/utils';
import { Counter } from './counter';
import { PatientSurveyCard } from './patient_survey_card';

/** The surveys that a carer's patient has: which are answered, which wait, and which were missed. */
export function PatientSurveysTab() {
  const texts = useLocalizations();
  const controller = useController(getIt(SurveyController));
  const [searched, setSearched] = useState(controller.searchTerm);
  if (controller.viewState === ViewState.busy) return <LoadingIndicator />;

  function search(term: string) {
    setSearched(term);
    controller.sendSearchQuery(term).catch(Utils.logFailure);
  }

  function refresh() {
    setSearched('');
    controller.getSurveys().catch(Utils.logFailure);
  }

  return (
    <PullToRefresh onRefresh={refresh}>
      {controller.viewState === ViewState.error ? (
        <LoadingFailure onRetry={refresh} />
      ) : controller.surveys.length === 0 ? (
        <LoadingErrorMessage message={texts.text('patientSurveysTab.noSurveys')} topPadding={48} />
      ) : (
        <>
          <div className="flex flex-col gap-20 p-20">
            <Counters controller={controller} />
            <CustomSearchBar
              hint={texts.text('contactScreen.searchHintText')}
              visible
              initialText={searched}
              onChanged={search}
            />
          </div>
          <Surveys controller={controller} />
        </>
      )}
    </PullToRefresh>
  );
}

function Counters({ controller }: { controller: SurveyController }) {
  const texts = useLocalizations();
  return (
    <div className="flex flex-wrap justify-around gap-y-12">
      <Counter
        count={controller.numberOfAnsweredSurveys}
        label={texts.counted('patientSurveysTab.answered', controller.numberOfAnsweredSurveys)}
        look="good"
      />
      <Counter
        count={controller.numberOfSurveysToAnswer}
        label={texts.text('patientSurveysTab.toAnswer').toLowerCase()}
        look="open"
      />
      <Counter
        count={controller.numberOfExpiredSurveys}
        label={texts.text('patientSurveysTab.noAnswer')}
        look="missed"
      />
    </div>
  );
}

function Surveys({ controller }: { controller: SurveyController }) {
  const texts = useLocalizations();
  const { filteredSurveys, isSearching, isLoadingNextPage } = controller;
  if (isSearching) return <LoadingIndicator className="h-100" />;
  if (filteredSurveys.length === 0) {
    return <LoadingErrorMessage message={texts.text('patientSurveysTab.noSurveysFound')} topPadding={24} />;
  }
  return (
    <div className="min-h-full bg-main-blue/5 px-20 pt-20" data-testid="surveys_patient_card">
      <ul>
        {filteredSurveys.map((survey) => (
          <PatientSurveyCard key={survey.idSession} survey={survey} controller={controller} />
        ))}
      </ul>
      <End key={filteredSurveys.length} controller={controller} />
      <div className="h-40">{isLoadingNextPage && <LoadingIndicator size={24} />}</div>
    </div>
  );
}

/** More is loaded before the carer has come to the end. */
function End({ controller }: { controller: SurveyController }) {
  const loadMore = () => {
    if (!controller.isLoadingNextPage) controller.getNextPage().catch(Utils.logFailure);
  };
  return <div ref={useWhenVisible<HTMLDivElement>(loadMore, { margin: 500 })} />;
}
