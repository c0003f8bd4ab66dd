import { BaseController, ViewState } from '@/core/domain/base_controller';
import { getIt } from '@/core/injection/get_it';
import { Listeners } from '@/core/listeners/listeners';
import type { AssignedPatientModel } from '@/features/sharing/data/assigned_patient.model';
import * as Utils from '@/utils/utils';
import type { AvailableHelpVideo } from '../data/available_help_video.model';
import { HelpMaterialsRepository } from '../data/help_materials.repository';

/** One help video, with those who have it now. */
export class CaretakerHelpVideoDetailsController extends BaseController {
  /** Null until they are loaded, and when that has failed. */
  assignedPatients: readonly AssignedPatientModel[] | null = null;

  constructor(
    readonly selectedHelpVideo: AvailableHelpVideo,
    helpMaterialListener = Listeners.helpMaterialListener,
    readonly repository = getIt(HelpMaterialsRepository),
  ) {
    super();
    const load = () => void this.getData().catch(Utils.logFailure);
    load();
    this.endWithThis(helpMaterialListener.listen(load));
  }

  async getData() {
    const isOutdated = this.supersede();
    this.setState(ViewState.busy);
    const patients = await this.repository.getHelpVideoAssignedPatients(this.selectedHelpVideo.idVideo!);
    // What was asked for before a change may not know of it.
    if (isOutdated()) return;
    this.assignedPatients = patients;
    this.setState(patients ? ViewState.idle : ViewState.error);
  }
}
