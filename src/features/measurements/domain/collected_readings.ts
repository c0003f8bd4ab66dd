import { differenceInMinutes } from 'date-fns';
import { connectivityManager } from '@/core/connectivity/connectivity_manager';
import { ChangeNotifier } from '@/core/domain/change_notifier';
import { sessionManager } from '@/core/session/session_manager';
import type { MeasurementDataModel } from '@/models/measurement_data.model';
import { EventStream } from '@/utils/event_stream';
import * as Utils from '@/utils/utils';
import {
  AddMeasurementHelper,
  daySums,
  type HealthStore,
  isIn,
  isSentByService,
  momentAndType,
} from '../data/add_measurement_helper';
import { onTheirWay } from '../data/on_their_way';
import { isHealthStore } from './import/imported_reading';
import { UnstoredReadings } from './unstored_readings';

export type Readings = readonly MeasurementDataModel[];

const lists = ['measurements', 'googleFitMeasurements', 'healthConnectMeasurements'] as const;
type ListName = (typeof lists)[number] | 'measurementsToSend';

const listOf = { googleFit: 'googleFitMeasurements', healthConnect: 'healthConnectMeasurements' } as const;

/** But for what an earlier visit is still sending. */
async function findStored(patientId: number): Promise<Record<(typeof lists)[number], Readings>> {
  const isOnItsWay = onTheirWay.of(patientId);
  const [measurements, googleFitMeasurements, healthConnectMeasurements] = await Promise.all(
    ([null, 'googleFit', 'healthConnect'] as const).map(async (store) => {
      const stored = await AddMeasurementHelper.getDataBaseMeasurements(patientId, store);
      return stored.filter((reading) => !isOnItsWay(reading));
    }),
  );
  return { measurements, googleFitMeasurements, healthConnectMeasurements };
}

const isListed = {
  all: () => true,
  forPerson: (reading: MeasurementDataModel) => !isSentByService(reading),
  measured: ({ manual }: MeasurementDataModel) => !manual,
};

const isDaySum = ({ dataType: [first] }: MeasurementDataModel) => daySums.includes(first);
const isSameThing = (reading: MeasurementDataModel) =>
  isDaySum(reading) ? `${reading.date.slice(0, 10)} ${reading.dataType}` : reading.identity;

const minutesForNotes = 10;

/** A screen may still list it, with somebody who is writing a note on it. */
export const mayBeInView = ({ date }: MeasurementDataModel) =>
  Math.abs(differenceInMinutes(new Date(), new Date(date))) < minutesForNotes;

/** What a health store holds of a span of time. */
export interface ImportedReadings {
  readings: Readings;
  /** Whether a reading that was imported earlier lies in that span. */
  covers(earlier: MeasurementDataModel): boolean;
}

interface Visit {
  readonly patientId: number;
  /** What waits was listed for the person to see. */
  hasShown: boolean;
  isPassiveModeOn: boolean;
}

/** The readings of one patient that wait to be sent, with what the person has ticked and noted on them. */
export class CollectedReadings extends ChangeNotifier {
  /** Read from devices, or typed. */
  measurements: Readings = [];
  googleFitMeasurements: Readings = [];
  healthConnectMeasurements: Readings = [];
  /** What the comments page shows, and what is sent from there. */
  measurementsToSend: Readings = [];
  isOnCommentsPage = false;
  /** `measurementsToSend` is on its way to the server. */
  isSending = false;
  /** The note being written. */
  comment = '';
  /** What a device has delivered or somebody has typed, once it is listed. */
  readonly arrivals = new EventStream<Readings>();
  /** Rises whenever readings are sent. */
  sendings = 0;
  private runningImports = 0;
  private readonly unstored = new UnstoredReadings();
  private isOpening = false;
  private visit: Visit | null = null;

  /**
   * `patientInView` answers the entity id of the patient whose readings are taken now, `isRecorded` whether a band or another
   * application has noted a reading: nobody misses it.
   */
  constructor(
    private readonly patientInView: () => number,
    private readonly isRecorded = isHealthStore,
  ) {
    super();
  }

  /** Whose readings these are: who was in view when the visit began. */
  get patientId() {
    return this.visit?.patientId ?? this.patientInView();
  }

  get all(): Readings {
    return [...this.measurements, ...this.googleFitMeasurements, ...this.healthConnectMeasurements];
  }

  get asValueToDisplay() {
    return this.all.length > 0;
  }

  get numOfMeasurementsToSend() {
    return this.all.filter(({ shouldSend }) => shouldSend).length;
  }

  /** A health store is being read, which can take a while. */
  get isImporting() {
    return this.runningImports > 0;
  }

  /** The phone could not store all that is listed: it is lost unless it is sent. */
  get hasUnstored() {
    return this.unstored.isAmong(this.all);
  }

  get isReadyToNextStep() {
    return this.numOfMeasurementsToSend > 0;
  }

  toggleShouldSendMeasurement(index: number) {
    this.toggle('measurements', index, 'shouldSend');
  }

  toggleShouldSendGoogleFitMeasurement(index: number) {
    this.toggle('googleFitMeasurements', index, 'shouldSend');
  }

  toggleShouldSendHealthConnectMeasurement(index: number) {
    this.toggle('healthConnectMeasurements', index, 'shouldSend');
  }

  goToCommentsPage() {
    this.isOnCommentsPage = true;
    this.measurementsToSend = this.all.filter(({ shouldSend }) => shouldSend);
    this.notifyListeners();
    void this.store(this.all);
  }

  /** Sends what is ticked past the comments page. */
  chooseMeasurements() {
    this.measurementsToSend = this.all.filter(({ shouldSend }) => shouldSend);
    this.notifyListeners();
  }

  /** Does nothing while readings are being sent. */
  returnToMeasurementPage() {
    if (this.isSending) return;
    this.isOnCommentsPage = false;
    this.measurementsToSend = [];
    this.notifyListeners();
  }

  // Notes

  toggleShouldAddComment(index: number) {
    this.toggle('measurementsToSend', index, 'shouldAddComment');
  }

  get numMeasurementsSelectedToAddComment() {
    return this.measurementsToSend.filter(({ shouldAddComment }) => shouldAddComment).length;
  }

  /** What is on its way takes no more notes. */
  get hasMeasurementToAddCommentSelected() {
    return !this.isSending && this.numMeasurementsSelectedToAddComment > 0;
  }

  get firstMeasurementToAddComment(): MeasurementDataModel | undefined {
    return this.measurementsToSend.find(({ shouldAddComment }) => shouldAddComment);
  }

  setComment(comment: string) {
    this.comment = comment;
    this.notifyListeners();
  }

  /** Writes the note onto every reading that is marked for it. */
  applyComment() {
    const { comment } = this;
    const isMarked = isIn(this.measurementsToSend.filter(({ shouldAddComment }) => shouldAddComment));
    for (const list of [...lists, 'measurementsToSend'] as const) {
      this[list] = this[list].map((reading) =>
        isMarked(reading) ? reading.copyWith({ comment, shouldAddComment: false }) : reading,
      );
    }
    this.notifyListeners();
    void this.store(this.all);
  }

  // What happens to the lists

  /**
   * Begins a visit: lists what waits on the disk for the patient in view. In passive mode the background
   * service sends what devices have measured, so only what was typed, unticked or refused is listed. Where everything is sent without a
   * question, that stays out: whoever has typed it has not yet said that it is right.
   */
  async open(listed: keyof typeof isListed = 'all') {
    const visit = { patientId: this.patientInView(), hasShown: false, isPassiveModeOn: true };
    this.visit = visit;
    this.isOpening = true;
    visit.isPassiveModeOn = await sessionManager.passiveModeActive();
    const stored = await findStored(visit.patientId).finally(() => {
      if (this.visit !== visit) return;
      this.isOpening = false;
      this.notifyListeners();
    });
    if (this.visit !== visit) return;
    for (const list of lists) this[list] = stored[list].filter(isListed[listed]);
    visit.hasShown = listed !== 'measured';
    this.notifyListeners();
  }

  /**
   * Ends the visit. What is yet to be sent stays on the disk until that is done. The rest stays for three days, if the person
   * has seen it and there is a network: what they have unticked, what the server refuses, and what was only recorded, unless
   * the background service sends that.
   */
  close() {
    if (this.visit?.hasShown && connectivityManager.canSend) {
      const { patientId, isPassiveModeOn } = this.visit;
      const isToBeSent = (reading: MeasurementDataModel) =>
        reading.shouldSend && !reading.isRefused && (isPassiveModeOn || !this.isRecorded(reading));
      AddMeasurementHelper.deleteOldMeasurements(patientId, isToBeSent).catch(Utils.logFailure);
    }
    this.visit = null;
    this.isOpening = false;
    this.isSending = false;
    for (const list of lists) this[list] = [];
    this.unstored.forget();
    this.comment = '';
    this.returnToMeasurementPage();
  }

  /**
   * Lists readings once they are on the disk, which they reach all at once. What can't be stored is listed too: it may
   * still be sent. `onSafe` is called when they are stored or, failing that, when the server holds them.
   */
  async keep(delivered: Readings, onSafe = () => {}) {
    if (delivered.length === 0) return onSafe();
    const readings = this.asKnown(delivered);
    const { visit } = this;
    const storing = AddMeasurementHelper.insertMeasurements(readings, this.patientId);
    const isStored = await succeeds(storing);
    if (isStored) onSafe();
    // After the end of its visit it waits for the next one.
    if (this.visit !== visit) return;
    if (isStored) this.unstored.settle(readings);
    else this.unstored.add(readings, onSafe);
    const others = this.measurements.filter((earlier) => !readings.some((each) => each.replaces(earlier)));
    const arrived = readings.filter((each) => !this.measurements.some((earlier) => each.replaces(earlier)));
    if (others.length < this.measurements.length) void Utils.log('Duplicated measurement, replacing');
    this.measurements = [...others, ...readings];
    if (arrived.length > 0) this.arrivals.add(arrived);
    this.notifyListeners();
  }

  /** A device may deliver the same reading again: what the person has ticked and noted stays as it was. */
  private asKnown(delivered: Readings): Readings {
    const known = new Map(this.measurements.map((reading) => [reading.identity, reading]));
    return delivered.map((reading) => {
      const earlier = reading.manual ? undefined : known.get(reading.identity);
      if (!earlier) return reading;
      const { comment, isRefused } = earlier;
      return reading.copyWith({ shouldSend: reading.shouldSend && earlier.shouldSend, comment, isRefused });
    });
  }

  /**
   * Lists what `read` finds in a health store, in place of what was imported from there before. It does nothing if
   * that is null, or once the visit is over: the store still has it. What has been sent meanwhile must not come
   * again, so then the store is read anew. Answers what is listed now, or null when it did nothing.
   */
  async import(
    store: HealthStore,
    read: (isOver: () => boolean) => Promise<ImportedReadings | null>,
  ): Promise<Readings | null> {
    const { visit } = this;
    const isOver = () => this.visit !== visit;
    for (;;) {
      const { sendings } = this;
      // What an earlier visit is still sending would be offered again.
      await onTheirWay.over(this.patientId);
      const imported = isOver() ? null : await read(isOver);
      if (!imported || isOver()) return null;
      const settled = await AddMeasurementHelper.getSettledImports(this.patientId).catch((error) => {
        Utils.logFailure(error);
        return new Set<string>();
      });
      // What the person has chosen to send stays as it is.
      await this.until(() => !this.isOpening && !this.isOnCommentsPage && !this.isSending);
      if (isOver()) return null;
      if (this.sendings !== sendings) continue;
      const readings = imported.readings.filter((reading) => !settled.has(momentAndType(reading)));
      return this.listImported(store, { ...imported, readings });
    }
  }

  private async listImported(store: HealthStore, { readings, covers }: ImportedReadings) {
    const list = listOf[store];
    const comesAgain = isIn(readings);
    const isReplaced = (earlier: MeasurementDataModel) =>
      !earlier.shouldSend || covers(earlier) || comesAgain(earlier);
    const replaced = this[list].filter(isReplaced);
    const before = new Map(replaced.map((reading) => [isSameThing(reading), reading]));
    const other = listOf[store === 'googleFit' ? 'healthConnect' : 'googleFit'];
    const heldByOther = new Set(this[other].map(momentAndType));
    const found = readings
      .filter((reading) => !heldByOther.has(momentAndType(reading)))
      .map((reading) => {
        const { shouldSend, comment } = before.get(isSameThing(reading)) ?? reading;
        return reading.copyWith({ shouldSend, comment });
      });
    this[list] = [...this[list].filter((earlier) => !isReplaced(earlier)), ...found];
    this.notifyListeners();
    await AddMeasurementHelper.replaceImported(store, replaced, found, this.patientId).catch(
      Utils.logFailure,
    );
    return found;
  }

  /** Says so while a health store is being read. */
  async whileImporting<T>(reading: Promise<T>): Promise<T> {
    this.runningImports += 1;
    this.notifyListeners();
    try {
      return await reading;
    } finally {
      this.runningImports -= 1;
      this.notifyListeners();
    }
  }

  setSending(isSending: boolean) {
    if (isSending) this.sendings += 1;
    this.isSending = isSending;
    this.notifyListeners();
  }

  /** The server holds these now. */
  removeSent(readings: Readings) {
    this.unstored.settle(readings);
    this.remove(readings);
  }

  /** The server doesn't take these: that stays known, also after a restart. */
  async markRefused(refused: Readings, patientId: number) {
    // Of the others, a screen may have changed the ticks since.
    const marked = refused
      .filter(({ isRefused }) => !isRefused)
      .map((reading) => reading.copyWith({ isRefused: true }));
    const isMarked = isIn(marked);
    for (const list of [...lists, 'measurementsToSend'] as const) {
      this[list] = this[list].map((reading) =>
        isMarked(reading) ? reading.copyWith({ isRefused: true }) : reading,
      );
    }
    await succeeds(AddMeasurementHelper.updateMeasurements(marked, patientId));
  }

  /**
   * For the background service: a screen may have changed the ticks and notes, or sent what was refused. What it has read
   * and left ticked is taken over a little later.
   */
  async review() {
    const { visit } = this;
    const stored = await findStored(this.patientId);
    if (this.visit !== visit) return;
    for (const list of lists) {
      const found = new Map(stored[list].map((reading) => [reading.identity, reading]));
      const known = this[list].flatMap((reading) => {
        if (this.unstored.isAmong([reading])) return reading;
        return found.get(reading.identity) ?? (reading.isRefused ? [] : reading);
      });
      const isKnown = isIn(known);
      const left = stored[list].filter(
        (each) => isSentByService(each) && !mayBeInView(each) && !isKnown(each),
      );
      this[list] = [...known, ...left];
    }
  }

  /** Takes readings from every list. */
  remove(readings: Readings) {
    const isGone = isIn(readings);
    for (const list of [...lists, 'measurementsToSend'] as const) {
      this[list] = this[list].filter((reading) => !isGone(reading));
    }
    this.notifyListeners();
  }

  /**
   * What the person did not want to send leaves with what was sent, from the disk too. Of what a health store would offer
   * again, it stays known that it isn't wanted: of what grows through the day, by its row.
   */
  async discardUnticked() {
    const unticked = this.all.filter(({ shouldSend }) => !shouldSend);
    const gone = unticked.filter((reading) => !isHealthStore(reading) || !isDaySum(reading));
    this.unstored.settle(gone);
    this.remove(unticked);
    await succeeds(AddMeasurementHelper.deleteMeasurements(gone, this.patientId));
    await succeeds(AddMeasurementHelper.settleImports(unticked, this.patientId));
  }

  private toggle(list: ListName, index: number, mark: 'shouldSend' | 'shouldAddComment') {
    const reading = this[list][index];
    if (!reading) return;
    const changed = reading.copyWith({ [mark]: !reading[mark] });
    this[list] = this[list].with(index, changed);
    this.notifyListeners();
    if (mark === 'shouldSend')
      void succeeds(AddMeasurementHelper.updateMeasurements([changed], this.patientId));
  }

  private async store(readings: Readings) {
    const { visit } = this;
    const storing = AddMeasurementHelper.storeSelectedMeasurements(readings, this.patientId);
    if (!(await succeeds(storing)) || this.visit !== visit) return;
    this.unstored.settle(readings);
    this.notifyListeners();
  }
}

/** Whether the disk has taken it. */
const succeeds = (writing: Promise<unknown>) =>
  writing.then(
    () => true,
    (error) => {
      Utils.logFailure(error);
      return false;
    },
  );
