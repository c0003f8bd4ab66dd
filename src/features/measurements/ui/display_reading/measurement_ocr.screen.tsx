import { useRef } from 'react';
import { ViewState } from '@/core/domain/base_controller';
import { useLocalizations } from '@/core/domain/use_controller';
import { useBackGuard, useRoute, useRouteController } from '@/core/navigation/route_context';
import type { Page } from '@/core/navigation/route_entry';
import { AppButtonWidget } from '@/core/ui/app_button.widget';
import { CloseButtonAppBarWidget, CustomAppBarWidget } from '@/core/ui/custom_app_bar.widget';
import type { MeasurementModel } from '@/models/measurement.model';
import type { PictureArea } from '@/platform/display_readers/display_readers';
import type { ImageSource } from '@/platform/files/files';
import * as Utils from '@/utils/utils';
import {
  MeasurementOcrController,
  type OcrEnd,
} from '../../domain/display_reading/measurement_ocr.controller';
import { ocrPrompts } from './ocr_prompts';
import { PictureFrame, ReadPicture } from './picture_frame';

interface OcrArguments {
  dataTypeGroupKey?: string;
  lastMeasurementKey?: MeasurementModel | null;
}

export const page = ({ dataTypeGroupKey, lastMeasurementKey }: OcrArguments = {}): Page<OcrEnd> => ({
  Screen: MeasurementOcrScreen,
  controller: new MeasurementOcrController(ocrPrompts, dataTypeGroupKey, lastMeasurementKey),
});

/** Takes a measurement from photographs of a device's display. */
function MeasurementOcrScreen() {
  const texts = useLocalizations();
  const controller = useRouteController(MeasurementOcrController);
  const { pickedImage, croppedImage } = controller;
  const frame = useRef<PictureArea | null>(null);
  const route = useRoute();
  useBackGuard(() => {
    route.close(controller.leave());
    return false;
  });
  return (
    <main className="flex h-full flex-col">
      <CustomAppBarWidget
        title={texts.text('measurementOcrScreen.title')}
        leading={<CloseButtonAppBarWidget onTap={() => route.close(controller.leave())} />}
      />
      <div className="flex min-h-0 grow flex-col items-center gap-16 overflow-y-auto">
        {/* A square, unless large letters need more room. */}
        <div className="relative min-h-160 w-full max-w-[50vh] basis-[min(100vw,50vh)] overflow-hidden bg-black/20">
          {pickedImage && (
            <PictureFrame
              picture={pickedImage}
              aspectRatio={controller.cropAspectRatio}
              onFramed={(area) => {
                frame.current = area;
              }}
              onUnreadable={() => controller.refuseImage()}
            />
          )}
          {croppedImage && <ReadPicture picture={croppedImage} className="absolute inset-0 size-full" />}
        </div>
        {controller.hasTwoValues && <Values results={controller.results} />}
        <p className="px-20 text-center text-16">
          {texts.text(`measurementOcrScreen.${pickedImage ? 'frameHint' : 'pictureHint'}`)}
        </p>
      </div>
      <footer className="mx-auto flex w-full max-w-360 shrink-0 flex-col gap-12 px-48 pt-8 pb-safe-12">
        {pickedImage ? <FrameButtons frame={() => frame.current} /> : <SourceButtons />}
      </footer>
    </main>
  );
}

/** How far the person has come with a blood pressure. */
function Values({ results: [first, second] }: { results: readonly string[] }) {
  const texts = useLocalizations();
  const enter = (which: 'First' | 'Second') => texts.text(`measurementOcrScreen.enter${which}Value`);
  return (
    <div className="px-20 text-center font-semibold text-18" role="status">
      <p>{first ? `${texts.text('measurementOcrScreen.firstValue')}: ${first}` : enter('First')}</p>
      {first && (
        <p>{second ? `${texts.text('measurementOcrScreen.secondValue')}: ${second}` : enter('Second')}</p>
      )}
    </div>
  );
}

function SourceButtons() {
  const texts = useLocalizations();
  const controller = useRouteController(MeasurementOcrController);
  return (['camera', 'gallery'] satisfies ImageSource[]).map((source) => (
    <AppButtonWidget
      key={source}
      text={texts.text(`measurementOcrScreen.${source}`)}
      outlined={source === 'gallery'}
      isLoading={controller.viewState === ViewState.busy}
      onTap={() => void controller.getImageFromSource(source).catch(Utils.logFailure)}
    />
  ));
}

function FrameButtons({ frame }: { frame: () => PictureArea | null }) {
  const texts = useLocalizations();
  const controller = useRouteController(MeasurementOcrController);
  const route = useRoute();

  async function read() {
    const area = frame();
    const end = area && (await controller.readValue(area));
    if (end) route.close(end);
  }

  return (
    <>
      <div className="flex items-center justify-between gap-12">
        <RatioButton sign="−" label="lowerFrame" onTap={() => controller.increaseAspectRatio()} />
        <span className="text-14">{texts.text('measurementOcrScreen.frameHeight')}</span>
        <RatioButton sign="+" label="higherFrame" onTap={() => controller.decreaseAspectRatio()} />
      </div>
      {controller.canRead && (
        <AppButtonWidget
          text={texts.text('measurementOcrScreen.crop')}
          isLoading={controller.viewState === ViewState.busy}
          onTap={() => void read().catch(Utils.logFailure)}
        />
      )}
    </>
  );
}

interface RatioButtonProps {
  sign: string;
  label: 'lowerFrame' | 'higherFrame';
  onTap: () => void;
}

function RatioButton({ sign, label, onTap }: RatioButtonProps) {
  const texts = useLocalizations();
  return (
    <button
      type="button"
      className="size-48 shrink-0 rounded-48 bg-main-blue/15 font-bold text-28 text-readable-blue leading-none"
      aria-label={texts.text(`measurementOcrScreen.${label}`)}
      onClick={onTap}
    >
      {sign}
    </button>
  );
}
