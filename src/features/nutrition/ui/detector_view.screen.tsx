import { useEffect } from 'react';
import { ViewState } from '@/core/domain/base_controller';
import { useLocalizations } from '@/core/domain/use_controller';
import { rootNavigator } from '@/core/navigation/navigator';
import { useRoute, useRouteController } from '@/core/navigation/route_context';
import { BackButtonAppBarWidget, CustomAppBarWidget } from '@/core/ui/custom_app_bar.widget';
import { LoadingFailure } from '@/core/ui/loading_failure';
import { LoadingIndicator } from '@/core/ui/loading_indicator';
import { RoundButton } from '@/core/ui/round_button';
import { VideoView } from '@/core/ui/video_view';
import * as Utils from '@/utils/utils';
import type { AddFoodsController } from '../domain/add_foods.controller';
import { FlashMode } from '../domain/camera_config.model';
import { ScanFoodController } from '../domain/scan_food.controller';

/** Searches for what the camera finds first. */
export async function openCameraView(foods: AddFoodsController, searchBarcode: boolean) {
  const found = await rootNavigator.push<string>({
    page: async () => {
      const controller = new ScanFoodController(searchBarcode);
      controller.initialize().catch(Utils.logFailure);
      return { Screen: DetectorViewWidget, controller };
    },
  });
  if (!found) return;
  foods.setSearchBarFoodInput(found, { isGuess: !searchBarcode });
  await foods.searchFoodSuggestion({ searchBarcode });
}

/** What the camera sees, until it has found a food. Closes with its name, or with the digits of its code. */
function DetectorViewWidget() {
  const controller = useRouteController(ScanFoodController);
  const route = useRoute();
  const { viewState, foodFound } = controller;
  useEffect(() => {
    if (foodFound) route.close(foodFound);
  }, [foodFound, route]);
  return viewState === ViewState.idle ? <CameraView /> : <CameraStart />;
}

function CameraStart() {
  const texts = useLocalizations();
  const controller = useRouteController(ScanFoodController);
  const { viewState, isRefused } = controller;
  return (
    <main className="flex h-full flex-col bg-white">
      <CustomAppBarWidget title={texts.text('nutrition.camera.title')} leading={<BackButtonAppBarWidget />} />
      {viewState === ViewState.busy ? (
        <Loading />
      ) : (
        <LoadingFailure
          messageKey={isRefused ? 'nutrition.camera.content.notAllowed' : undefined}
          onRetry={() => void controller.initialize().catch(Utils.logFailure)}
        />
      )}
    </main>
  );
}

/** What knows foods by sight is large, and comes at its first use. */
function Loading() {
  const texts = useLocalizations();
  const { searchByBarCode } = useRouteController(ScanFoodController);
  return (
    <div className="m-auto grid gap-16 px-20 text-center">
      <LoadingIndicator />
      {!searchByBarCode && (
        <p className="animate-[fade-in_200ms_3s_both]">{texts.text('nutrition.camera.content.firstTime')}</p>
      )}
    </div>
  );
}

const overPicture = 'bg-black/60 text-white';

/** The picture, with what can be changed about it. */
function CameraView() {
  const texts = useLocalizations();
  const controller = useRouteController(ScanFoodController);
  const { cameraController: camera, cameraConfig: config, searchByBarCode } = controller;
  if (!camera || !config) return null;
  const { flashMode } = config;
  const way = searchByBarCode ? 'barcodeScanner' : 'findFood';
  return (
    <main className="relative h-full bg-black text-white">
      <div className="absolute inset-0">
        <VideoView stream={camera.picture} fit="object-cover" testId="cameraPicture" />
      </div>
      <div className="absolute inset-x-16 top-16 flex items-center gap-12">
        <BackButtonAppBarWidget backgroundColor="bg-black/60" iconColor="text-white" />
        {flashMode && (
          <RoundButton
            asset={flashMode === FlashMode.off ? 'assets/images/flash-on.svg' : 'assets/images/flash-off.svg'}
            label={texts.text('nutrition.camera.content.light')}
            isOn={flashMode === FlashMode.torch}
            colors={overPicture}
            onTap={() => controller.setFlashMode()}
          />
        )}
        <PictureSlider
          label={texts.text('nutrition.camera.content.brightness')}
          min={config.minExposureOffset}
          max={config.maxExposureOffset}
          value={config.currentExposureOffset}
          onChanged={(value) => controller.setExposureOffset(value)}
        />
      </div>
      <div className="absolute inset-x-16 bottom-0 flex flex-col items-center gap-12 pb-safe-24">
        <div className={`text-balance rounded-20 px-16 py-8 text-center ${overPicture}`}>
          <p>{texts.text(`nutrition.camera.content.${way}Description`)}</p>
          <p>{texts.text('nutrition.camera.content.notFound')}</p>
        </div>
        <PictureSlider
          label={texts.text('nutrition.camera.content.zoom')}
          min={config.minZoom}
          max={config.maxZoom}
          value={config.currentZoom}
          onChanged={(value) => controller.setZoomLevel(value)}
        />
      </div>
    </main>
  );
}

interface PictureSliderProps {
  label: string;
  min: number;
  max: number;
  value: number;
  onChanged: (value: number) => void;
}

/** Left out where there is nothing to change. */
function PictureSlider({ label, min, max, value, onChanged }: PictureSliderProps) {
  if (min === max) return null;
  const text = `${value.toFixed(1)}x`;
  return (
    <div className={`flex h-48 w-250 min-w-0 items-center gap-8 rounded-48 px-16 ${overPicture}`}>
      <input
        className="h-48 min-w-0 grow accent-main-blue"
        type="range"
        min={min}
        max={max}
        step={0.1}
        value={value}
        aria-label={label}
        aria-valuetext={text}
        onChange={({ currentTarget }) => onChanged(Number(currentTarget.value))}
      />
      {text}
    </div>
  );
}
