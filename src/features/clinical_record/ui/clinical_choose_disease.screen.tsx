import { ViewState } from '@/core/domain/base_controller';
import { useLocalizations } from '@/core/domain/use_controller';
import { useRoute, useRouteController } from '@/core/navigation/route_context';
import type { Page } from '@/core/navigation/route_entry';
import { ChooseEntryScreen } from '@/core/ui/choose_entry.screen';
import { LoadingErrorMessage } from '@/core/ui/loading_error_message';
import { LoadingFailure } from '@/core/ui/loading_failure';
import { LoadingIndicator } from '@/core/ui/loading_indicator';
import * as Utils from '@/utils/utils';
import type { DiseaseSearchResult } from '../data/disease.model';
import { ClinicalChooseDiseaseController } from '../domain/clinical_choose_disease.controller';

interface PageArguments {
  onDiseaseSelectedKey: (levels: readonly DiseaseSearchResult[]) => void;
}

export const page = ({ onDiseaseSelectedKey }: PageArguments): Page => ({
  Screen: ClinicalChooseDiseaseScreen,
  controller: new ClinicalChooseDiseaseController(onDiseaseSelectedKey),
});

/** The catalogue of diseases, from its chapters down to a disease. */
function ClinicalChooseDiseaseScreen() {
  const texts = useLocalizations();
  const route = useRoute();
  const controller = useRouteController(ClinicalChooseDiseaseController);
  const { selectedLevels, isLastLevel } = controller;

  function confirm() {
    controller.selectDisease();
    route.close();
  }

  return (
    <ChooseEntryScreen
      title={texts.text('chooseDiseaseScreen.title')}
      searchTerm={controller.searchTerm}
      onSearch={(term) => controller.setSearchTerm(term)}
      onConfirm={isLastLevel ? confirm : null}
    >
      {selectedLevels.map((entry, level) => (
        <OpenedEntry
          key={entry.code}
          entry={entry}
          level={level}
          onClose={level === selectedLevels.length - 1 ? () => controller.closeLast() : undefined}
        />
      ))}
      <Entries controller={controller} />
    </ChooseEntryScreen>
  );
}

function Entries({ controller }: { controller: ClinicalChooseDiseaseController }) {
  const texts = useLocalizations();
  const { viewState, shownEntries, selectedLevels, isLastLevel } = controller;
  if (viewState === ViewState.busy) return <LoadingIndicator className="h-100" />;
  if (viewState === ViewState.error) {
    return <LoadingFailure onRetry={() => void controller.load().catch(Utils.logFailure)} />;
  }
  if (shownEntries.length === 0 && !isLastLevel) {
    return <LoadingErrorMessage message={texts.text('addDiseaseScreen.diseaseNotFound')} topPadding={24} />;
  }
  return shownEntries.map((entry) => (
    <button
      key={entry.code}
      type="button"
      className="flex min-h-56 w-full items-center border-main-blue/15 border-b bg-white px-20 py-8 text-left"
      onClick={() => void controller.open(entry).catch(Utils.logFailure)}
    >
      <Description entry={entry} level={selectedLevels.length} />
    </button>
  ));
}

interface LevelProps {
  entry: DiseaseSearchResult;
  /** 0 for a chapter. */
  level: number;
}

/** Only the one that was opened last can be closed. */
function OpenedEntry({ entry, level, onClose }: LevelProps & { onClose: (() => void) | undefined }) {
  const texts = useLocalizations();
  return (
    <div className="flex min-h-56 items-center gap-8 border-white/30 border-b bg-readable-blue py-4 pr-8 pl-20 text-white">
      <span className="min-w-0 grow">
        <Description entry={entry} level={level} />
      </span>
      {onClose && (
        <button
          type="button"
          className="grid size-48 shrink-0 place-items-center"
          aria-label={texts.text('chooseDiseaseScreen.back')}
          onClick={onClose}
        >
          <span className="grid size-24 place-items-center rounded-24 bg-white">
            <span className="h-2 w-12 bg-readable-blue" />
          </span>
        </button>
      )}
    </div>
  );
}

/** "**Chapter II:** Neoplasms" or "**1.** Benign neoplasms" */
function Description({ entry: { description }, level }: LevelProps) {
  const text = description ?? '';
  const colon = text.indexOf(':') + 1;
  const [bold, rest] = level === 0 ? [text.slice(0, colon), text.slice(colon)] : [`${level}. `, text];
  return (
    <span>
      <b>{bold}</b>
      {rest}
    </span>
  );
}
