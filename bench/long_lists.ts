/*
 * Compares how fast the contacts open with ten people and with a thousand. Each of the two phones
 * runs on an application of its own, whose answer for the contacts is replaced by a list of the
 * wanted length. The rounds alternate between them, so that a slow moment of the machine touches
 * both, and the medians make the ratio.
 */
import { Application, type Phone } from '../e2e/application.ts';
import { type Figure, median } from './figure.ts';

const rounds = 5;

/** What a carer with very many people waits for. */
export async function* longListFigures(): AsyncGenerator<Figure> {
  const [few, many] = [await CarersPhone.withContacts(10), await CarersPhone.withContacts(1000)];
  const times: { few: number[]; many: number[] } = { few: [], many: [] };
  for (let round = 0; round < rounds; round += 1) {
    times.few.push(await few.openContacts());
    times.many.push(await many.openContacts());
  }
  await Promise.all([few.close(), many.close()]);
  yield {
    what: 'Contacts open with a thousand people',
    value: median(times.many),
    unit: 'ms',
    comparison: { what: 'with ten', value: median(times.few) },
    limit: 2,
  };
}

/** With the picture of one of the demo people. */
const contact = (number: number) => ({
  imgUrl: `/rest/WsImageManager/Entity/${1001 + (number % 8)}`,
  name: `Person ${number}`,
  username: `person${number}`,
  state: 8,
  idEntity: number,
  isPatient: true,
  idChat: number,
});

class CarersPhone {
  private constructor(
    private readonly application: Application,
    private readonly phone: Phone,
  ) {}

  static async withContacts(count: number) {
    const application = await Application.start();
    const body = Array.from({ length: count }, (_, index) => contact(index + 1));
    // Answers in place of the platform's own contacts, so it is added before the phone is opened.
    application.platform.faults.add({ path: '*/Contacts', status: 200, body });
    const phone = await application.openPhone({ as: 'marco' });
    const carersPhone = new CarersPhone(application, phone);
    await phone.button(/^Menu/).click();
    // The first visit also loads the screen.
    await carersPhone.openContacts();
    return carersPhone;
  }

  /** From the tap in the menu to the painted list. */
  async openContacts(): Promise<number> {
    const { phone } = this;
    const entry = phone.button(/^Contacts/);
    const time = await entry.evaluate(async (button: HTMLElement) => {
      const start = performance.now();
      button.click();
      // Both lists hold a Person 1, so the same text tells for either length that the list is
      // there.
      while (!document.body.textContent.includes('Person 1')) await new Promise(requestAnimationFrame);
      // Finding the text is not yet seeing it, so one more frame is counted.
      await new Promise(requestAnimationFrame);
      return performance.now() - start;
    });
    await phone.pressBack();
    await entry.waitFor();
    // A name left over from this visit would end the next measurement at once.
    await phone.screen.getByText('Person 1', { exact: true }).waitFor({ state: 'detached' });
    return time;
  }

  close() {
    return this.application.stop();
  }
}
