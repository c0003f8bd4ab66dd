/*
 * Tests the record helpers through two small classes, one nested in the other. The same JSON is
 * read, written back, copied and compared, then spoiled in one place at a time to check the error
 * messages.
 */
import { expect, test } from 'vitest';
import { integer, jsonText, listOf, named, nested, omittable, optional, record, text } from './record';

class Dose extends record({ amount: integer }) {
  get isDouble() {
    return this.amount === 2;
  }
}
class Plan extends record({
  title: text,
  doses: listOf(nested(() => Dose)),
  comment: optional(text),
  place: omittable(text),
  data: named('dataContent', jsonText(nested(() => Dose))),
}) {}

/**
 * `place` is left out on purpose: it reads as null and must not reappear in the written JSON,
 * whereas the null comment must.
 */
const json = { title: 'Morning', doses: [{ amount: 2 }], comment: null, dataContent: '{"amount":1}' };

test('a record reads and writes the server’s own form', () => {
  const plan = Plan.fromJson(json);
  expect(plan.doses[0].isDouble).toBe(true);
  expect(plan.data.amount).toBe(1);
  expect(plan.toJson()).toEqual(json);
  // JSON.stringify finds toJSON on the record, so dataContent stays a text inside the text.
  expect(JSON.parse(JSON.stringify({ plan }))).toEqual({ plan: json });
});

test('records are equal by value, and a copy changes only what it is given', () => {
  const plan = Plan.fromJson(json);
  expect(plan.equals(Plan.fromJson(json))).toBe(true);
  const changed = plan.copyWith({ comment: 'after breakfast' });
  expect(changed).toBeInstanceOf(Plan);
  expect([changed.title, changed.comment, plan.comment]).toEqual(['Morning', 'after breakfast', null]);
  expect(changed.equals(plan)).toBe(false);
});

test.each([
  ['a number in place of a text', { ...json, title: 5 }, 'Plan.title: expected a text, got number'],
  ['a missing key', { ...json, doses: undefined }, 'Plan.doses: expected a list, got undefined'],
  [
    'a wrong record inside',
    { ...json, doses: [{}] },
    'Plan.doses: Dose.amount: expected an integer, got undefined',
  ],
  ['no object at all', 'Morning', 'Plan: expected an object, got string'],
])('reading refuses %s and says where', (_, wrong, message) => {
  // Each record puts its class and key before the reason, so an error in a dose gathers
  // "Dose.amount" first and "Plan.doses" in front of it.
  expect(() => Plan.fromJson(wrong)).toThrow(message);
});
