/** Tells its listeners that something about it has changed. */
export class ChangeNotifier {
  private readonly changeListeners = new Set<() => void>();
  /** Rises with every change, so that a screen can see that there was one. */
  version = 0;

  /** Answers the function that ends the subscription. */
  addListener(listener: () => void): () => void {
    const own = () => listener();
    this.changeListeners.add(own);
    return () => this.changeListeners.delete(own);
  }

  /** Resolves once this holds, now or after a change. */
  async until(test: () => boolean): Promise<void> {
    if (test()) return;
    await new Promise<void>((resolve) => {
      const stop = this.addListener(() => {
        if (!test()) return;
        stop();
        resolve();
      });
    });
  }

  notifyListeners() {
    this.version += 1;
    for (const listener of [...this.changeListeners]) listener();
  }
}
