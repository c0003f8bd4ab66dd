import { lazy, type ReactNode, Suspense } from 'react';
import { ViewState } from '@/core/domain/base_controller';
import { useLocalizations } from '@/core/domain/use_controller';
import { useRouteController } from '@/core/navigation/route_context';
import type { Page } from '@/core/navigation/route_entry';
import { AuthorizedImage } from '@/core/ui/authorized_image';
import { BackButtonAppBarWidget, CustomAppBarWidget } from '@/core/ui/custom_app_bar.widget';
import { LoadingErrorMessage, LoadingLocalizedErrorMessage } from '@/core/ui/loading_error_message';
import { LoadingFailure } from '@/core/ui/loading_failure';
import { LoadingIndicator } from '@/core/ui/loading_indicator';
import type { Attachment } from '@/models/attachment.model';
import * as Utils from '@/utils/utils';
import { FileType, FileVisualizationController } from '../domain/file_visualization.controller';

export const page = ({ attachmentKey }: { attachmentKey: Attachment }): Page => ({
  Screen: FileVisualizationScreen,
  controller: new FileVisualizationController(attachmentKey),
});

const PdfView = lazy(() => import('./pdf_view'));

/** Shows one file of a note or of a chat. */
function FileVisualizationScreen() {
  const controller = useRouteController(FileVisualizationController);
  return (
    <main className="flex h-full flex-col bg-white">
      <CustomAppBarWidget title={controller.attachment.name ?? ''} leading={<BackButtonAppBarWidget />} />
      <div className="min-h-0 grow pt-8">
        <Content controller={controller} />
      </div>
    </main>
  );
}

function Content({ controller }: { controller: FileVisualizationController }) {
  const texts = useLocalizations();
  const { viewState, fileType, pdf, attachment } = controller;
  if (viewState === ViewState.busy) return <LoadingIndicator />;
  if (viewState === ViewState.error) {
    return <LoadingFailure onRetry={() => void controller.loadFile().catch(Utils.logFailure)} />;
  }
  if (fileType === FileType.pdf && pdf) {
    return (
      <Suspense fallback={<LoadingIndicator />}>
        <PdfView content={pdf} onError={(error) => controller.onErrorOpeningFile(error)} />
      </Suspense>
    );
  }
  if (fileType === FileType.image) return <Picture path={attachment.pathUrl} name={attachment.name ?? ''} />;
  const message = fileType === FileType.csv ? 'downloadFinished' : 'unsupportedFile';
  return <LoadingErrorMessage message={texts.text(`filesScreen.${message}`)} topPadding={48} />;
}

/** As wide as the screen; two fingers enlarge it, as everything. */
const Picture = ({ path, name }: { path: string; name: string }) => (
  <div className="flex h-full flex-col overflow-y-auto *:w-full">
    <AuthorizedImage
      path={path}
      prefixBaseUrl
      label={name}
      frameBuilder={withIndicator}
      errorPlaceholder={<LoadingLocalizedErrorMessage topPadding={48} />}
    />
  </div>
);

const withIndicator = (image: ReactNode, isLoaded: boolean) => (
  <>
    {!isLoaded && <LoadingIndicator className="absolute inset-0" />}
    {image}
  </>
);
