import { differenceInMinutes } from 'date-fns';
import { useState } from 'react';
import { StringExtension } from '@/core/extensions/string_extension';
import type { MeasurementModel } from '@/models/measurement.model';
import type { MeasurementDetailsController } from '../../domain/history/measurement_details.controller';
import { isSimpleSession, minutesAsleep, sleepDays } from '../../domain/history/sleep_days';
import { NoMeasurement } from '../history/no_measurement';
import { SleepAnalysisWidget } from './sleep_analysis.widget';
import { SleepSessionDisplayWidget, timeText } from './sleep_session_display.widget';
import { SleepWeekBarChartWidget } from './sleep_week_bar_chart.widget';

/** The sleep of a few days: how long on each, and one session of the chosen day in detail. */
export function SleepDataInfoWidget({ controller }: { controller: MeasurementDetailsController }) {
  const { measurements, startDay, endDay } = controller;
  const days = sleepDays(measurements, { start: startDay, end: endDay });
  const [chosenBarIndex, setChosenBarIndex] = useState<number | null>(null);
  // Until a day is chosen, the latest night is shown, also one that has come since.
  const selectedBarIndex = chosenBarIndex ?? days.findLastIndex(({ sessions }) => sessions.length > 0);
  const [selectedSessionIndex, setSelectedSessionIndex] = useState(0);
  if (selectedBarIndex === -1) return <NoMeasurement />;

  function selectDay(index: number) {
    setChosenBarIndex(index);
    setSelectedSessionIndex(0);
  }

  const { sessions, minutes } = days[selectedBarIndex];
  const session: MeasurementModel | undefined = sessions[selectedSessionIndex];
  return (
    <div className="flex flex-col gap-20 px-16 pb-20">
      <SleepWeekBarChartWidget days={days} selected={selectedBarIndex} onSelect={selectDay} />
      {sessions.length > 1 && (
        <SleepDataChips
          sessions={sessions}
          selected={selectedSessionIndex}
          onSelect={setSelectedSessionIndex}
        />
      )}
      {session ? (
        <>
          <SleepSessionDisplayWidget
            {...timesOf(session)}
            minutes={minutesOf(session)}
            isInBed={!isSimpleSession(session)}
            dayTotal={sessions.length > 1 || minutes < minutesOf(session) ? minutes : undefined}
          />
          {!isSimpleSession(session) && <SleepAnalysisWidget session={session} />}
        </>
      ) : (
        <NoMeasurement />
      )}
    </div>
  );
}

/** The first and the last moment, where they are known. */
function timesOf({ sleepData }: MeasurementModel) {
  const [first, last] = [sleepData?.[0], sleepData?.at(-1)];
  return {
    start: first && StringExtension.toLocalDate(first.startTime),
    end: last && StringExtension.toLocalDate(last.endTime),
  };
}

/** From the first moment to the last. */
function minutesOf(session: MeasurementModel) {
  const { start, end } = timesOf(session);
  return start && end ? differenceInMinutes(end, start) : minutesAsleep(session);
}

interface SleepDataChipsProps {
  sessions: readonly MeasurementModel[];
  selected: number;
  onSelect: (index: number) => void;
}

/** The sessions of one day, the first one at the left. The server sends the latest first. */
function SleepDataChips({ sessions, selected, onSelect }: SleepDataChipsProps) {
  return (
    <div className="flex gap-8 overflow-x-auto">
      {sessions
        .map((session, index) => {
          const { start, end } = timesOf(session);
          return (
            <button
              // biome-ignore lint/suspicious/noArrayIndexKey: the place among the sessions is what is chosen.
              key={index}
              type="button"
              className={`min-h-48 shrink-0 rounded-20 px-16 text-14 ${index === selected ? 'bg-dark-blue/15 font-semibold' : 'text-dark-blue/75'}`}
              aria-pressed={index === selected}
              onClick={() => onSelect(index)}
            >
              {timeText(start)} - {timeText(end)}
            </button>
          );
        })
        .reverse()}
    </div>
  );
}
