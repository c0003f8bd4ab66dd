import { ViewState } from '@/core/domain/base_controller';
import { useLocalizations } from '@/core/domain/use_controller';
import { useRouteController } from '@/core/navigation/route_context';
import type { Page } from '@/core/navigation/route_entry';
import { sessionManager } from '@/core/session/session_manager';
import { BackButtonAppBarWidget, CustomAppBarWidget } from '@/core/ui/custom_app_bar.widget';
import { LoadingErrorMessage } from '@/core/ui/loading_error_message';
import { LoadingFailure } from '@/core/ui/loading_failure';
import { LoadingIndicator } from '@/core/ui/loading_indicator';
import { NextPage } from '@/core/ui/next_page';
import * as Utils from '@/utils/utils';
import { HistoryNoteController } from '../domain/history_note.controller';
import { notesByDay } from '../domain/notes_by_day';
import { NoteDay } from './note_day';
import { HistoryRowFiltersWidget } from './note_filters';

export const page = (): Page => ({
  Screen: HistoryNoteScreen,
  controller: new HistoryNoteController(),
});

/** All notes in somebody's record. */
function HistoryNoteScreen() {
  const texts = useLocalizations();
  const controller = useRouteController(HistoryNoteController);
  return (
    <main className="flex h-full flex-col bg-white">
      <CustomAppBarWidget
        title={texts.text('noteHistoryScreen.title')}
        subtitle={sessionManager.selectedPatient?.name}
        leading={<BackButtonAppBarWidget />}
      />
      {!controller.isInformalCareTaker && <HistoryRowFiltersWidget controller={controller} />}
      <div className="min-h-0 grow overflow-y-auto">
        <Notes controller={controller} />
      </div>
    </main>
  );
}

function Notes({ controller }: { controller: HistoryNoteController }) {
  const { viewState, shownNotes, isLastPage } = controller;
  if (viewState === ViewState.busy) return <LoadingIndicator />;
  if (viewState === ViewState.error) {
    return <LoadingFailure onRetry={() => void controller.load().catch(Utils.logFailure)} />;
  }
  return (
    <div className="px-20 pt-8">
      {notesByDay(shownNotes).map(({ day, notes }) => (
        <NoteDay key={day?.getTime() ?? 0} day={day} notes={notes} />
      ))}
      {shownNotes.length === 0 && isLastPage && <NoNotes isFiltered={controller.isFiltered} />}
      <NextPage controller={controller} />
    </div>
  );
}

function NoNotes({ isFiltered }: { isFiltered: boolean }) {
  const texts = useLocalizations();
  const none = sessionManager.selectedPatient ? 'noNotesPatient' : 'noNotes';
  const key = isFiltered ? 'noteHistoryScreen.noNotesFound' : (`clinicalDataScreen.${none}` as const);
  return <LoadingErrorMessage message={texts.text(key)} topPadding={48} />;
}
