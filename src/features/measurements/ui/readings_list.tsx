import type { Ref } from 'react';
import { VList, type VListHandle } from 'virtua';
import type { MeasurementDataModel } from '@/models/measurement_data.model';
import type { RegisteredDevices } from '../domain/registered_devices';
import { AddMeasurementCard } from './add_measurement_card.widget';

/** A text is the header of the readings after it. */
export type ReadingsListRow = string | ReadingRow;

export interface ReadingRow {
  reading: MeasurementDataModel;
  isSelected: boolean;
  onTap: () => void;
}

interface ReadingsListProps {
  rows: readonly ReadingsListRow[];
  ref?: Ref<VListHandle>;
}

/**
 * What a fitness band has noted stands after what was measured on purpose, which would be lost to sight among it. The newest
 * is of most interest.
 */
export function withBandsLast(rows: readonly ReadingRow[], { bands }: RegisteredDevices) {
  const isFromBand = ({ reading }: ReadingRow) => bands.has(reading.mac);
  const noted = rows
    .filter(isFromBand)
    .sort((one, other) => (one.reading.date < other.reading.date ? 1 : -1));
  return [...rows.filter((row) => !isFromBand(row)), ...noted];
}

/** A scrolling list of readings to tick. Thousands can wait after weeks without a network. */
export const ReadingsList = ({ rows, ref }: ReadingsListProps) => (
  <div className="min-h-0 grow">
    <VList ref={ref} data={rows}>
      {(row) =>
        typeof row === 'string' ? (
          <h2 className="pt-16 font-semibold text-16">{row}</h2>
        ) : (
          <AddMeasurementCard measurement={row.reading} selected={row.isSelected} onTap={row.onTap} />
        )
      }
    </VList>
  </div>
);
