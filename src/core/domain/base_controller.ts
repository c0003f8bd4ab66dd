import { ChangeNotifier } from './change_notifier';

export enum ViewState {
  idle = 'idle',
  busy = 'busy',
  error = 'error',
  success = 'success',
}

/** The base of every controller: it decides, a screen follows it with `useController` and draws. */
export class BaseController extends ChangeNotifier {
  viewState = ViewState.idle;
  private readonly endings: (() => void)[] = [];

  setState(viewState: ViewState) {
    this.viewState = viewState;
    this.notifyListeners();
  }

  /** Keeps what ends a subscription, a timer or a scan until the controller is disposed. */
  protected endWithThis(ending: () => void) {
    this.endings.push(ending);
  }

  /** A route disposes its controller when it closes; application-wide controllers live on. */
  dispose() {
    for (const ending of this.endings.splice(0)) ending();
  }
}
