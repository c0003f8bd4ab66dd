import { useEffect, useRef } from 'react';
import type { VListHandle } from 'virtua';
import { useLocalizations } from '@/core/domain/use_controller';
import { LoadingIndicator } from '@/core/ui/loading_indicator';
import type { Readings } from '../domain/listed_readings';
import { type ReadingRow, ReadingsList, type ReadingsListRow, withNotesLast } from './readings_list';
import { useAddMeasurement } from './use_add_measurement';

/** What waits to be sent: the person unticks what is not to go. */
export function MeasurementsWidget() {
  const { devices, readings } = useAddMeasurement();
  const texts = useLocalizations();
  const list = useRef<VListHandle>(null);
  const { measurements, googleFitMeasurements, healthConnectMeasurements } = readings;

  // What has just been measured is shown.
  const { bands } = devices;
  const latest = measurements.filter(({ mac }) => !bands.has(mac)).length - 1;
  useEffect(() => {
    list.current!.scrollToIndex(latest, { align: 'nearest' });
  }, [latest]);

  const ordered = (some: Readings, toggle: (index: number) => void) =>
    withNotesLast(rowsOf(some, toggle), devices);
  const rows = [
    ...ordered(measurements, (index) => readings.toggleShouldSendMeasurement(index)),
    ...withHeader(
      texts.text('measurementScreen.googleFitHeader'),
      ordered(googleFitMeasurements, (index) => readings.toggleShouldSendGoogleFitMeasurement(index)),
    ),
    ...withHeader(
      texts.text('measurementScreen.healthConnectHeader'),
      ordered(healthConnectMeasurements, (index) => readings.toggleShouldSendHealthConnectMeasurement(index)),
    ),
  ];
  return (
    <>
      {readings.isImporting && rows.length === 0 && (
        <div className="py-20">
          <LoadingIndicator />
        </div>
      )}
      <ReadingsList ref={list} rows={rows} />
    </>
  );
}

const rowsOf = (readings: Readings, onTap: (index: number) => void): ReadingRow[] =>
  readings.map((reading, index) => ({
    reading,
    isSelected: reading.shouldSend,
    onTap: () => onTap(index),
  }));

const withHeader = (header: string, rows: ReadingsListRow[]) => (rows.length > 0 ? [header, ...rows] : []);
