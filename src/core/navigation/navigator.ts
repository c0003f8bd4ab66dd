import type { ReactNode } from 'react';
import { platform } from '@/platform/platform';
import { ChangeNotifier } from '../domain/change_notifier';
import { type DialogOptions, type Page, type PageRoute, RouteEntry, type Transition } from './route_entry';
import type { RouteArguments, RouteName, RouteResult } from './router';

type GivenArguments<Name extends RouteName> =
  undefined extends RouteArguments<Name> ? [args?: RouteArguments<Name>] : [args: RouteArguments<Name>];

type Generator = (name: string, args: unknown) => Promise<Page>;

/**
 * The stack of screens and dialogs. Arguments and results stay in memory: they hold passwords and callbacks,
 * so they never reach the address or the browser's history. Screens below the top stay alive.
 */
export class Navigator extends ChangeNotifier {
  entries: readonly RouteEntry[] = [];
  /** Closed entries that are still seen leaving. */
  leaving: readonly RouteEntry[] = [];
  private generateRoute!: Generator;

  start(generateRoute: Generator, firstRoute: RouteName) {
    this.generateRoute = generateRoute;
    platform.back.onBack(() => this.handleBack());
    this.openNamed(firstRoute, undefined);
  }

  pushNamed<Name extends RouteName>(name: Name, ...args: GivenArguments<Name>) {
    return this.openNamed(name, args[0]).result as Promise<RouteResult<Name> | undefined>;
  }

  /** Opens a screen in place of the one on top. */
  replaceNamed<Name extends RouteName>(name: Name, ...args: GivenArguments<Name>) {
    const replaced = this.topPage;
    const entry = this.openNamed(name, args[0]);
    replaced?.close();
    return entry.result as Promise<RouteResult<Name> | undefined>;
  }

  /** Opens a screen and closes everything else. */
  pushNamedAndRemoveAll<Name extends RouteName>(name: Name, ...args: GivenArguments<Name>) {
    const others = this.entries;
    this.openNamed(name, args[0]);
    for (const other of others) other.close();
  }

  /** Opens a screen that has no name of its own, or not the usual entrance. */
  push<Result>({ page, transition }: PageRoute) {
    return this.open(page, transition).result as Promise<Result | undefined>;
  }

  showDialog<Result>(
    build: (entry: RouteEntry<Result>) => ReactNode,
    options: DialogOptions = {},
  ): Promise<Result | undefined> {
    const entry = new RouteEntry<Result>({ ...options, build }, this.onClose);
    this.add(entry as RouteEntry);
    return entry.result;
  }

  /** The system's back: closes what is on top, unless that refuses or is the last. */
  handleBack() {
    const top = this.entries.at(-1);
    if (top?.allowsBack() && this.entries.length > 1) top.close();
    else this.update(this.entries);
  }

  /** Done when only one screen is left: nobody is torn out of a measurement or a call that lies above it. */
  nothingElseIsOpen() {
    return this.until(() => this.entries.length === 1);
  }

  /** Done when the entry is on top, or has closed: what it leads on to would tear down a call that has come above it. */
  untilOnTop(entry: RouteEntry) {
    return this.until(() => entry.isClosing || this.entries.at(-1) === entry);
  }

  forget(entry: RouteEntry) {
    this.leaving = this.leaving.filter((other) => other !== entry);
    this.notifyListeners();
  }

  /** The person may be typing something, or be asked. */
  get hasDialog() {
    return this.entries.some(({ dialog }) => dialog);
  }

  private get topPage() {
    return this.entries.findLast((entry) => !entry.dialog);
  }

  private openNamed(name: string, args: unknown) {
    return this.open(() => this.generateRoute(name, args));
  }

  private open(build: () => Promise<Page>, transition?: Transition): RouteEntry {
    const entry = new RouteEntry(undefined, this.onClose, transition);
    this.add(entry);
    entry.load(build, () => this.notifyListeners());
    return entry;
  }

  private add(entry: RouteEntry) {
    const covered = this.entries.at(-1);
    if (covered && typeof document !== 'undefined') covered.lastFocus = document.activeElement;
    this.update([...this.entries, entry]);
  }

  private readonly onClose = (closed: RouteEntry) => {
    this.leaving = [...this.leaving, closed];
    this.update(this.entries.filter((entry) => entry !== closed));
  };

  private update(entries: readonly RouteEntry[]) {
    this.entries = entries;
    // One more than there are: back never leaves the application, which would end a running call.
    platform.back.setDepth(entries.length + 1);
    this.notifyListeners();
  }
}

export const rootNavigator = new Navigator();
