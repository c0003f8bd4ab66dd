import { useLocalizations } from '@/core/domain/use_controller';
import type { MeasurementModel } from '@/models/measurement.model';
import type { SleepDataModel } from '@/models/sleep_data.model';
import { SleepStage } from '@/models/sleep_stage';
import * as Utils from '@/utils/utils';
import { partsInBed, stageShares } from '../../domain/history/sleep_days';
import { SleepChartWidget } from './sleep_stages_chart.widget';
import { stageLooks } from './stage_looks';

/** Which stages a session went through, and how long each of them lasted. */
export function SleepAnalysisWidget({ session }: { session: MeasurementModel }) {
  const texts = useLocalizations();
  const parts = partsInBed(session);
  return (
    <section className="flex flex-col gap-20">
      <h3 className="font-bold text-readable-blue">{texts.text('measurementHistory.sleepStages')}</h3>
      <SleepChartWidget parts={parts} />
      <StagesProgressBarWidget parts={parts} />
    </section>
  );
}

const stageNames = {
  [SleepStage.awake]: 'awake',
  [SleepStage.rem]: 'rem',
  [SleepStage.light]: 'light',
  [SleepStage.deep]: 'deep',
} as const;
type NamedStage = keyof typeof stageNames;

const stages = [SleepStage.awake, SleepStage.rem, SleepStage.light, SleepStage.deep] as const;

function StagesProgressBarWidget({ parts }: { parts: readonly SleepDataModel[] }) {
  const texts = useLocalizations();
  return (
    <ul className="flex flex-col gap-12">
      {stageShares(parts, stages).map(({ stage, minutes, share }) => (
        <li key={stage}>
          <p className="flex justify-between">
            <b>{texts.text(`measurementHistory.${stageNames[stage as NamedStage]}`)}</b>
            <span>
              {Utils.formatMinutesToHoursAndMinutes(minutes)} ({Math.round(share * 100)}%)
            </span>
          </p>
          <div className="mt-4 h-10 overflow-hidden rounded-10 bg-dark-blue/10">
            <div
              className="h-full rounded-10"
              style={{ width: `${share * 100}%`, backgroundColor: stageLooks[stage].color }}
            />
          </div>
        </li>
      ))}
    </ul>
  );
}
