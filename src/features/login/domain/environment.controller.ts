import { ConfigHolder, Flavor } from '@/core/configuration/config_holder';
import { BaseController } from '@/core/domain/base_controller';
import type { ProxyModel } from '@/network/proxy.model';
import * as Utils from '@/utils/utils';

/** Behind the choice of a server instance: which are offered, and the person's own proxy. */
export class EnvironmentController extends BaseController {
  proxy = Utils.getProxy();
  showAdvancedSettings = this.proxy.isEnabled && Utils.getEnvironmentAdvancedSettingsState();

  constructor(
    private readonly instanceNames: readonly string[],
    private selectedName: string,
  ) {
    super();
  }

  /** Patients have no use for the instances on which the application is tested. */
  get visibleNames() {
    const showsAll = ConfigHolder.currentConfig.flavor !== Flavor.prod || this.showAdvancedSettings;
    return showsAll ? this.instanceNames : this.instanceNames.filter((name) => !name.includes('qa '));
  }

  get selectedIndex() {
    return Math.max(0, this.visibleNames.indexOf(this.selectedName));
  }

  select(index: number) {
    this.selectedName = this.visibleNames[index];
    this.notifyListeners();
  }

  toggleAdvancedSettings() {
    this.showAdvancedSettings = !this.showAdvancedSettings;
    if (!this.showAdvancedSettings) this.changeProxy({ isEnabled: false });
    this.notifyListeners();
  }

  changeProxy(changes: Partial<ProxyModel>) {
    this.proxy = { ...this.proxy, ...changes };
    this.notifyListeners();
  }

  /** Stores the settings and answers the chosen name; undefined when there is no instance at all. */
  confirm(): string | undefined {
    Utils.setEnvironmentAdvancedSettingsState(this.showAdvancedSettings).catch(Utils.logFailure);
    if (this.proxy.ip && this.proxy.port) Utils.setProxy(this.proxy).catch(Utils.logFailure);
    return this.visibleNames[this.selectedIndex];
  }
}
