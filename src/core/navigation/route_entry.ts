import type { ComponentType, ReactNode } from 'react';
import type { BaseController } from '../domain/base_controller';

/** A screen, with what lives as long as it is open; `Result` is what it answers to the one who opens it. */
export interface Page<Result = unknown> {
  Screen: ComponentType;
  controller?: BaseController;
  /** Starts what runs while the screen is open; answers the function that ends it. */
  whileOpen?: () => () => void;
  /** Only a type. */
  result?: Result;
}

/** A screen that is opened without a name. */
export interface PageRoute {
  page: () => Promise<Page>;
  transition?: Transition;
}

export type Transition = 'page' | 'fade' | 'panel' | 'drawer' | 'menu';

export interface DialogOptions {
  /** The colour over what lies below, as a class such as "bg-black/50". */
  barrier?: string;
  /** A tap beside the dialog closes it without a result. */
  isDismissible?: boolean;
  /** How it comes and leaves. */
  transition?: Transition;
}

let lastId = 0;

/** One screen or dialog on the navigator's stack. Whoever closes it names it, so nothing else can be closed. */
export class RouteEntry<Result = unknown> {
  readonly id = ++lastId;
  /** What the one who opened it waits for; undefined when it was closed without an answer. */
  readonly result: Promise<Result | undefined>;
  page: Page | undefined;
  /** Set while a part of the application could not be loaded. */
  failure: { error: unknown; retry: () => void } | undefined;
  isClosing = false;
  /** Asked when the system's back is pressed; false refuses. */
  allowsBack: () => boolean = () => true;
  /** What had the focus when another entry covered this one. */
  lastFocus: Element | null = null;
  private settle!: (result: Result | undefined) => void;
  private endOpen: (() => void) | undefined;

  constructor(
    readonly dialog?: DialogOptions & { build: (entry: RouteEntry<Result>) => ReactNode },
    private readonly onClose?: (entry: RouteEntry) => void,
    readonly transition?: Transition,
  ) {
    this.result = new Promise((resolve) => {
      this.settle = resolve;
    });
  }

  /** Also tries again, after a part of the application could not be loaded. */
  load(build: () => Promise<Page>, onChange: () => void) {
    build()
      .then(
        (page) => this.open(page),
        (error: unknown) => {
          const retry = () => {
            // A second tap would open a second screen in the same place.
            this.failure = undefined;
            onChange();
            this.load(build, onChange);
          };
          this.failure = { error, retry };
        },
      )
      .finally(onChange);
  }

  private open(page: Page) {
    if (this.isClosing) {
      page.controller?.dispose();
      return;
    }
    this.page = page;
    this.endOpen = page.whileOpen?.();
  }

  /** Closes this entry, wherever it lies. Closing it twice does nothing. */
  close(result?: Result) {
    if (this.isClosing) return;
    this.isClosing = true;
    this.endOpen?.();
    this.page?.controller?.dispose();
    this.onClose?.(this as RouteEntry);
    this.settle(result);
  }
}
