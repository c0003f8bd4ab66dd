/** What the person is asked comes one after the other, each with the phone's own dialog that follows it. */
export class Questions {
  private last: Promise<unknown> = Promise.resolve();

  ask<T>(question: () => Promise<T>): Promise<T> {
    const answer = this.last.then(question);
    this.last = answer.catch(() => {});
    return answer;
  }
}
