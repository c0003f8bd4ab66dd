import { ConfigHolder } from '@/core/configuration/config_holder';
import { supportedLanguages } from '@/core/localization/supported_languages';
import { record, text } from '@/models/record';
import { contentTypes, decodeBody, encodeBody, joinAddress } from '@/network/request_encoding';
import { platform } from '@/platform/platform';
import * as Utils from '@/utils/logging';

/** The food database that the operator has chosen. */
class FoodDatabase extends record({
  url: text,
  /** Of the account that the searches are made with. */
  userId: text,
}) {}

/** What is looked for: words, or the code of one product. */
export type SearchTerm = { words: string } | { barcode: string };

const timeoutMs = 20_000;

const countries = { en: 'uk', pt: 'pt', it: 'it', nl: 'nl' } as const;

const fieldsIn = (language: string) => [
  ...['product_name', 'brands', 'code', 'nutrition_grade_fr', 'quantity', 'serving_size', 'product_quantity'],
  ...['nutriments', 'nutrient_levels', 'nutriment_energy_unit', 'additives_tags'],
  ...['ingredients_analysis_tags', 'labels_tags', `labels_tags_${language}`],
  ...['categories_tags', `categories_tags_${language}`, 'lang', 'countries', 'attribute_groups'],
  'states_tags',
];

function languageInUse() {
  const code = platform.preferences.get<string>('languageCodeKey') ?? 'en';
  if (!Object.hasOwn(supportedLanguages, code))
    throw new Error(`There is no search in the language "${code}"`);
  return code as keyof typeof supportedLanguages;
}

/** Open Food Facts, a public database of products. Its server knows nothing of the patient. */
export const OpenFoodClient = {
  /** Answers what the server says about the first 50 products, or null when the request failed. */
  async searchProducts(term: SearchTerm): Promise<unknown> {
    const language = languageInUse();
    const { packageName } = ConfigHolder;
    const parameters = {
      lc: language,
      tags_lc: language,
      cc: countries[language],
      fields: fieldsIn(language).join(','),
      page_size: 50,
      ...('barcode' in term ? { code: term.barcode, search_terms: '' } : { search_terms: term.words }),
      json: 1,
      api_version: 3,
      app_name: packageName,
    };
    const start = Date.now();
    const answer = await request(encodeBody(parameters, 'form'), packageName).catch((error: unknown) => {
      Utils.logFailure(error);
      return null;
    });
    const status = answer === null ? 500 : 200;
    void Utils.log(`get /open-food/searchProducts; Response: ${status} in ${Date.now() - start}ms`);
    return answer;
  },
};

async function request(body: string, appName: string) {
  const setting = platform.remoteConfig.get('foodDatabase');
  if (!setting) throw new Error('No food database is set up');
  const { url, userId } = FoodDatabase.fromJson(JSON.parse(setting));
  const response = await platform.http.send({
    method: 'POST',
    url: joinAddress(url, '/cgi/search.pl'),
    headers: {
      'content-type': contentTypes.form,
      accept: 'application/json',
      'user-agent': appName,
      from: userId,
    },
    body,
    timeoutMs,
    fingerprints: [],
  });
  if (response.status !== 200) throw new Error(`The food database answered with status ${response.status}`);
  return decodeBody(response.body, response.headers['content-type'] ?? '', Utils.logFailure);
}
