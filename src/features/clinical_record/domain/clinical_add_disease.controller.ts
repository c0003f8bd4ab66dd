import { startOfDay } from 'date-fns';
import { BaseController } from '@/core/domain/base_controller';
import { getIt } from '@/core/injection/get_it';
import { DiseaseEvent, Listeners } from '@/core/listeners/listeners';
import { sessionManager } from '@/core/session/session_manager';
import { ClinicalDataRepository } from '../data/clinical_data.repository';
import type { DiseaseSearchResult } from '../data/disease.model';

/** A disease that a carer is about to add to the record of the patient whom they have opened. */
export class ClinicalAddDiseaseController extends BaseController {
  selectedDisease: DiseaseSearchResult | null = null;
  /** The entries of the catalogue above the disease, when it was found there. */
  levelsAbove: readonly DiseaseSearchResult[] = [];
  /** What the search field shows. Whatever is typed there chooses nothing yet. */
  diseaseText = '';
  isChronic = false;
  diagnosticDate: Date | null = null;
  readonly patientName = sessionManager.selectedPatient?.name ?? null;
  private readonly username = sessionManager.selectedPatient?.username ?? null;

  setDiseaseText(text: string) {
    this.diseaseText = text;
    this.selectedDisease = null;
    this.levelsAbove = [];
    this.notifyListeners();
  }

  setSelectedDisease(disease: DiseaseSearchResult) {
    this.setSelectedDiseaseLevels([disease]);
  }

  /** From the chapter down to the disease. */
  setSelectedDiseaseLevels(levels: readonly DiseaseSearchResult[]) {
    this.selectedDisease = levels.at(-1) ?? null;
    this.levelsAbove = levels.slice(0, -1);
    this.diseaseText = this.selectedDisease?.description ?? '';
    // Mostly it has just been diagnosed. The date is seen before it is kept.
    this.diagnosticDate ??= startOfDay(new Date());
    this.notifyListeners();
  }

  setDiagnosticDate(date: Date) {
    this.diagnosticDate = date;
    this.notifyListeners();
  }

  toggleChronicDisease() {
    this.isChronic = !this.isChronic;
    this.notifyListeners();
  }

  get canKeep() {
    const { username, selectedDisease, diagnosticDate } = this;
    return Boolean(username && selectedDisease?.code && diagnosticDate && diagnosticDate <= new Date());
  }

  /** Throws when the server can't be asked. */
  async searchDisease(text: string) {
    const found = await getIt(ClinicalDataRepository).searchDisease(text);
    if (!found) throw new Error('The catalogue of diseases could not be searched');
    return found;
  }

  /** Whether the server has it now. */
  async addDisease(): Promise<boolean> {
    const { username } = this;
    if (!username || !this.canKeep) return false;
    const isAdded = await getIt(ClinicalDataRepository).addDisease({
      username,
      disease: this.selectedDisease!.code!,
      startDate: this.diagnosticDate!,
      chronic: this.isChronic,
    });
    if (isAdded && sessionManager.isInView(username)) {
      Listeners.diseaseListener.add(DiseaseEvent.addDisease);
      if (!this.isDisposed) Listeners.seenAdditionListener.add();
    }
    return isAdded;
  }
}
