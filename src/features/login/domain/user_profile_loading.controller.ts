import { BaseController, ViewState } from '@/core/domain/base_controller';
import { getIt } from '@/core/injection/get_it';
import { LoginController } from './login.controller';

/** Opens the stored session for a call that waits: the person is asked nothing before it. */
export class UserProfileLoadingController extends BaseController {
  override viewState = ViewState.busy;

  async load() {
    this.setState(ViewState.busy);
    const isOpen = await getIt(LoginController).hasSession();
    this.setState(isOpen ? ViewState.idle : ViewState.error);
  }
}
