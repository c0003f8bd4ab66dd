import { useLocalizations } from '@/core/domain/use_controller';
import { rootNavigator } from '@/core/navigation/navigator';
import { AppImage } from '@/core/ui/app_image';
import { ParameterSelectionDialog } from '@/core/ui/parameter_selection.dialog';
import { ManualDeviceTypeEnum } from '@/models/manual_device_type';
import { ManualMeasurementTags } from '../../domain/manual_measurement_tags';
import { useAddMeasurement } from '../use_add_measurement';

/** Lets the person say something about a typed measurement with one choice, where its kind has such choices. */
export function MeasurementsTagsWidget({ deviceCode }: { deviceCode: string }) {
  const { manualEntry } = useAddMeasurement();
  const texts = useLocalizations();
  const type = ManualDeviceTypeEnum.fromString(deviceCode);
  const tags = type && ManualMeasurementTags.fromManualDeviceType(type);
  if (!tags) return null;
  const title = texts.text('nutrition.tags.title');

  function choose(index: number) {
    manualEntry.setSelectedTagValueIndex(index);
    manualEntry.setComment(tags!.translatedKey(texts, index));
  }
  const ask = () =>
    rootNavigator.showDialog(
      () => (
        <ParameterSelectionDialog
          title={title}
          options={tags.translatedKeys(texts)}
          initialIndex={manualEntry.selectedTagIndex}
          onSelected={choose}
        />
      ),
      { transition: 'panel', isDismissible: false },
    );

  return (
    <button
      type="button"
      className="flex min-h-48 w-full shrink-0 items-center gap-8 rounded-25 bg-main-blue/15 px-16 py-6 text-left text-16 text-readable-blue leading-tight"
      onClick={ask}
    >
      <span className="font-bold">{title}</span>
      <span className="grow text-right font-semibold">{manualEntry.comment}</span>
      <AppImage asset="assets/images/down-arrow.svg" className="size-24" />
    </button>
  );
}
