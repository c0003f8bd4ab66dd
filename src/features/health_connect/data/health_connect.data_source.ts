import { register } from '@/core/injection/get_it';
import type { MeasurementDataPoint } from './measurement_data_point.model';
import { PluginSamsungHealthConnect, readTypes } from './plugin_samsung_health_connect';

export class HealthConnectDataSource {
  private readonly plugin = new PluginSamsungHealthConnect();

  checkHealthConnectAvailability = () => this.plugin.checkHealthConnectAvailability();
  checkGrantedPermissions = () => this.plugin.checkGrantedPermissions();
  requestHealthConnectPermissions = async () =>
    (await this.plugin.requestHealthConnectPermissions()) ?? false;
  revokeAllPermissions = async () => (await this.plugin.revokeAllPermissions()) ?? false;

  /** Everything that the application reads, one type after the other. */
  async getDataFromHealthConnect(start: Date, end: Date): Promise<MeasurementDataPoint[]> {
    const points: MeasurementDataPoint[] = [];
    for (const type of readTypes) points.push(...(await this.plugin.getMeasurements(type, start, end)));
    return points;
  }
}

register(HealthConnectDataSource, () => new HealthConnectDataSource());
