import { useEffect, useRef } from 'react';
import type { VListHandle } from 'virtua';
import { useLocalizations } from '@/core/domain/use_controller';
import type { Readings } from '../domain/collected_readings';
import { ReadingsList, type ReadingsListRow } from './readings_list';
import { useAddMeasurement } from './use_add_measurement';

/** What waits to be sent: the person unticks what is not to go. */
export function MeasurementsWidget() {
  const { readings } = useAddMeasurement();
  const texts = useLocalizations();
  const list = useRef<VListHandle>(null);
  const { measurements, googleFitMeasurements, healthConnectMeasurements } = readings;

  // What has just been measured is shown.
  useEffect(() => {
    list.current!.scrollToIndex(measurements.length - 1, { align: 'nearest' });
  }, [measurements.length]);

  const rows = [
    ...rowsOf(measurements, (index) => readings.toggleShouldSendMeasurement(index)),
    ...withHeader(
      texts.text('measurementScreen.googleFitHeader'),
      rowsOf(googleFitMeasurements, (index) => readings.toggleShouldSendGoogleFitMeasurement(index)),
    ),
    ...withHeader(
      texts.text('measurementScreen.healthConnectHeader'),
      rowsOf(healthConnectMeasurements, (index) => readings.toggleShouldSendHealthConnectMeasurement(index)),
    ),
  ];
  return <ReadingsList ref={list} rows={rows} />;
}

const rowsOf = (readings: Readings, onTap: (index: number) => void): ReadingsListRow[] =>
  readings.map((reading, index) => ({
    reading,
    isSelected: reading.shouldSend,
    onTap: () => onTap(index),
  }));

const withHeader = (header: string, rows: ReadingsListRow[]) => (rows.length > 0 ? [header, ...rows] : []);
