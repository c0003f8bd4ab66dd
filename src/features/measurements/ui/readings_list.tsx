import type { Ref } from 'react';
import { VList, type VListHandle } from 'virtua';
import type { MeasurementDataModel } from '@/models/measurement_data.model';
import { AddMeasurementCard } from './add_measurement_card.widget';

/** A text is the header of the readings after it. */
export type ReadingsListRow = string | ReadingRow;

interface ReadingRow {
  reading: MeasurementDataModel;
  isSelected: boolean;
  onTap: () => void;
}

interface ReadingsListProps {
  rows: readonly ReadingsListRow[];
  ref?: Ref<VListHandle>;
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
