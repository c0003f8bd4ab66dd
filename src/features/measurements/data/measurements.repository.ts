import { getIt, register } from '@/core/injection/get_it';
import type { MeasurementDataModel } from '@/models/measurement_data.model';
import { BaseRepository } from '@/network/base_repository';
import { type HistoryQuery, MeasurementsDataSource } from './measurements.data_source';
import type { SendingPeople } from './reading_to_send';

/** Measurements, devices and thresholds. What fails is logged and answered with null, or false. */
export class MeasurementsRepository extends BaseRepository {
  constructor(private readonly dataSource: MeasurementsDataSource) {
    super();
  }

  /** Answers what the server holds now and what it refuses, or null when no answer came. */
  sendMeasurements(readings: readonly MeasurementDataModel[], people: SendingPeople) {
    const work = () => this.dataSource.sendMeasurements(readings, people);
    return this.attempt('sendMeasurements', work, { held: [], refused: [] });
  }

  /** A page of at most 30. */
  getMeasurementsHistory(query: HistoryQuery) {
    const work = () => this.dataSource.getMeasurementsHistory(query);
    return this.attempt('getMeasurementsHistory', work, null);
  }

  /** The last one of each type. */
  getLastMeasurements(username: string, options?: Pick<HistoryQuery, 'isKept'>) {
    const work = () => this.dataSource.getLastMeasurements(username, options);
    return this.attempt('getLastMeasurements', work, null);
  }

  getMeasurementThresholds(username: string) {
    const work = () => this.dataSource.getMeasurementThresholds(username);
    return this.attempt('getMeasurementThresholds', work, null);
  }

  /** The devices of one user, or all that the server knows. */
  getMeasurementDevices({ username }: { username?: string } = {}) {
    const work = () => this.dataSource.getMeasurementDevices(username);
    return this.attempt('getMeasurementDevices', work, null);
  }

  editMeasurementComment(comment: string, idEntity: number, id: number) {
    const work = () => this.dataSource.editMeasurementComment(comment, idEntity, id);
    return this.succeeds('editMeasurementComment', work);
  }
}

register(MeasurementsRepository, () => new MeasurementsRepository(getIt(MeasurementsDataSource)));
