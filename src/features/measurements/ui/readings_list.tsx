import type { Ref } from 'react';
import { VList, type VListHandle } from 'virtua';
import type { MeasurementDataModel } from '@/models/measurement_data.model';
import { isHealthStore } from '../domain/import/imported_reading';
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
 * What a fitness band or a watch has noted minute by minute stands after what was measured on purpose, which would be lost
 * to sight among it. The newest is of most interest.
 */
export function withNotesLast(rows: readonly ReadingRow[], { bands }: RegisteredDevices) {
  const isNoted = ({ reading }: ReadingRow) =>
    bands.has(reading.mac) || (isHealthStore(reading) && reading.dataType[0] === 'BHR');
  const noted = rows.filter(isNoted).sort((one, other) => (one.reading.date < other.reading.date ? 1 : -1));
  return [...rows.filter((row) => !isNoted(row)), ...noted];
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
