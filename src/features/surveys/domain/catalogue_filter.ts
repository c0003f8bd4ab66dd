import * as Utils from '@/utils/utils';
import type { AvailableSurveyModel } from '../data/available_survey.model';

/** Each category once, in the order of the catalogue. */
export const categoriesOf = (surveys: readonly AvailableSurveyModel[]): readonly string[] => [
  ...new Set(surveys.flatMap(({ category }) => (category === null ? [] : [category]))),
];

/** Without a category all of them count. */
export const filterCatalogue = (
  surveys: readonly AvailableSurveyModel[],
  term: string,
  categories: readonly string[],
) =>
  surveys.filter(
    ({ title, category }) =>
      Utils.isFound(term, title) &&
      (categories.length === 0 || (category !== null && categories.includes(category))),
  );
