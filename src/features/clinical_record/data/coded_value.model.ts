import { optional, record, text } from '@/models/record';

/** How the server says what something is: by a code, and in words for people. */
const codedValue = { code: optional(text), designation: optional(text) };

/** A value inside a recorded allergy. */
export class Parameter extends record(codedValue) {}
export class Reaction extends record(codedValue) {}
/** Of reactions. */
export class Category extends record(codedValue) {}
/** Of a reaction. */
export class Severity extends record(codedValue) {}
/** An allergen of the server's catalogue. */
export class AllergySearchResultModel extends record(codedValue) {}

/** The codes of the severities that have a colour of their own. */
export const severityCodes = { severe: '24484000', mild: '255604002' };
