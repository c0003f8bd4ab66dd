// Not all of `Utils`: parts of it stand on controllers.
import { logFailure } from '@/utils/logging';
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
  /** Its screen has closed. */
  isDisposed = false;
  private readonly endings: (() => void)[] = [];
  private readonly latest = new Map<string, object>();

  setState(viewState: ViewState) {
    this.viewState = viewState;
    this.notifyListeners();
  }

  /**
   * Somebody waits for a load. One that takes its place can't go on unseen: if it failed, they would wait for ever.
   */
  get isAwaited() {
    return this.viewState === ViewState.busy;
  }

  /**
   * Ends a load: takes in what was found, or null when nothing was. Whatever fails meanwhile ends in the error state as
   * well, or its screen would wait for ever.
   */
  finishLoad<Found>(found: Found | null, take: (found: Found) => void) {
    try {
      if (found !== null) take(found);
    } catch (error) {
      logFailure(error);
      return this.setState(ViewState.error);
    }
    this.setState(found === null ? ViewState.error : ViewState.idle);
  }

  /**
   * A late answer no longer counts: called when something is loaded or forgotten, this makes what is still on its
   * way outdated. It answers whether this load is outdated too, to be asked when the answer is there.
   */
  protected supersede(what = 'load'): () => boolean {
    const own = {};
    this.latest.set(what, own);
    return () => this.latest.get(what) !== own;
  }

  /** Keeps what ends a subscription, a timer or a scan until the controller is disposed. */
  protected endWithThis(ending: () => void) {
    this.endings.push(ending);
  }

  /** A route disposes its controller when it closes; application-wide controllers live on. */
  dispose() {
    this.isDisposed = true;
    for (const ending of this.endings.splice(0)) ending();
  }
}
