import { ViewState } from '@/core/domain/base_controller';
import { useController, useLocalizations } from '@/core/domain/use_controller';
import { getIt } from '@/core/injection/get_it';
import { LoadingFailure } from '@/core/ui/loading_failure';
import { SectionHeader } from '@/core/ui/section_header';
import * as Utils from '@/utils/utils';
import { MeasurementController } from '../domain/measurement.controller';
import { openHistory } from './open_history';
import { SquareMeasurementCard } from './square_measurement_card';

/** The two latest measurements of the patient in view, for a summary. */
export function LastMeasurementsSection({ onSeeAll }: { onSeeAll: () => void }) {
  const texts = useLocalizations();
  const controller = useController(getIt(MeasurementController));
  if (controller.isMeasurementListEmpty) return null;
  const latest = controller.lastMeasurements?.slice(0, 2) ?? [];
  return (
    <section>
      <SectionHeader title={texts.text('summaryTab.lastMeasurements')} onSeeAll={onSeeAll} />
      {controller.viewState === ViewState.error ? (
        <LoadingFailure
          onRetry={() => void controller.loadData().catch(Utils.logFailure)}
          className="pt-12"
        />
      ) : (
        <div className="flex justify-between gap-8 pt-8">
          {latest.map((measurement) => (
            <SquareMeasurementCard
              key={measurement.dataTypeGroupCode}
              measurement={measurement}
              measurementController={controller}
              onTap={() => openHistory(measurement)}
            />
          ))}
        </div>
      )}
    </section>
  );
}
