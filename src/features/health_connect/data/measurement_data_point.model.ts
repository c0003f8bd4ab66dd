import type { DataType } from '@/models/health_connect_data_type';

/** Something that Health Connect holds, with its numbers in the server's units. */
export interface MeasurementDataPoint {
  readonly type: DataType;
  readonly startDate: Date;
  readonly endDate: Date;
  readonly values: readonly number[];
}
