import { BaseController } from '@/core/domain/base_controller';
import { getIt } from '@/core/injection/get_it';
import { rememberPerson } from '@/core/session/remember_person';
import type { MeasurementDataModel } from '@/models/measurement_data.model';
import type { FoodModel } from '../data/food.model';
import { FoodRepository } from '../data/food.repository';
import { CarbohydratesModel } from './carbohydrates.model';
import { sendOwn } from './send_own';

interface Submission {
  meal: CarbohydratesModel;
  measurement: MeasurementDataModel;
  /** What a meal with a name becomes. */
  favorite: FoodModel | null;
  isFavoriteSaved: boolean;
}

/** A meal that the patient writes down. */
export class AddCarbohydratesController extends BaseController {
  carbohydrates: CarbohydratesModel;
  /** Not built from foods: it can be given a name, and is a favourite food then. */
  readonly isNewMeal: boolean;
  private submission: Submission | null = null;
  /** The code of the favourite that the last attempt has left at the server, or may have. */
  private earlierFavorite: string | null = null;

  constructor(
    carbohydrates: CarbohydratesModel | undefined,
    private readonly foodRepository = getIt(FoodRepository),
  ) {
    super();
    this.carbohydrates = carbohydrates ?? CarbohydratesModel.blank();
    this.isNewMeal = !carbohydrates;
  }

  get carbohydratesReady() {
    return this.carbohydrates.tag !== null;
  }

  updateTag(tag: string) {
    this.change({ tag });
  }

  updateName(name: string) {
    this.change({ name });
  }

  updateDescription(description: string) {
    this.change({ description });
  }

  // A nutrient keeps its last value while its field is empty: the form doesn't accept an empty one.

  updateCalories(calories: string) {
    if (calories) this.change({ calories });
  }

  updateFat(fat: string) {
    if (fat) this.change({ fat });
  }

  updateCarbs(carbs: string) {
    if (carbs) this.change({ carbs });
  }

  updateProtein(protein: string) {
    if (protein) this.change({ protein });
  }

  /** Whether the server holds the meal now. Throws when its favourite could not be saved; nothing is sent then. */
  async createCarbohydrates(): Promise<boolean> {
    const person = rememberPerson();
    const submission = this.prepareSubmission();
    if (!submission.isFavoriteSaved) await this.saveFavorite(submission);
    return sendOwn(submission.measurement, person);
  }

  /** After a failure the same meal is sent as it was: the server then keeps it once, even if it had arrived. */
  private prepareSubmission() {
    // The description is not sent: whoever changes it has eaten the same meal.
    const meal = this.carbohydrates.copyWith({ description: null });
    if (!this.submission?.meal.equals(meal)) {
      const favorite = meal.name ? meal.toFood() : null;
      this.submission = { meal, measurement: meal.toMeasurement(), favorite, isFavoriteSaved: false };
    }
    return this.submission!;
  }

  /** A meal that was corrected must not stay among the favourites with its old numbers. */
  private async saveFavorite(submission: Submission) {
    if (this.earlierFavorite) await this.foodRepository.deleteFavoriteFood(this.earlierFavorite);
    this.earlierFavorite = submission.favorite?.barcode ?? null;
    if (submission.favorite) await this.foodRepository.addFavoriteFood(submission.favorite);
    submission.isFavoriteSaved = true;
  }

  private change(changes: Partial<CarbohydratesModel>) {
    this.carbohydrates = this.carbohydrates.copyWith(changes);
    this.notifyListeners();
  }
}
