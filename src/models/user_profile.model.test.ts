/*
 * Checks what a profile derives from its fields: support, address, age, birth date and edited
 * copies. `profile` adds the values under test to the few that a profile cannot be read without.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { UserProfileModel } from './user_profile.model';

const required = { idEntity: 7, name: 'Ada Moss', username: 'ada', imgUrl: '/7', defaultLanguage: 'en' };
const profile = (more = {}) => UserProfileModel.fromJson({ ...required, ...more });

afterEach(() => vi.useRealTimers());

test('a user is served when one of the profile codes is', () => {
  expect(profile().isSupported).toBe(false);
  // The codes decide, not the institutions listed under them.
  expect(profile({ profileInstitution: { ADM: [], usr: [] } }).isSupported).toBe(false);
  const mixed = profile({ profileInstitution: { ADM: [], INS: [{ idInstitution: 3, name: 'Day Clinic' }] } });
  expect(mixed.isSupported).toBe(true);
  expect(mixed.profileInstitution.INS[0]).toMatchObject({ idInstitution: 3, archived: false });
});

// Each part brings its own separator, so a missing street leaves the comma before the city, while
// an empty state adds nothing.
test.each([
  [
    { address: '4 Mill Lane', city: 'Rosewood', state: 'Northshire', postalCode: '4150' },
    '4 Mill Lane, Rosewood, Northshire - 4150',
  ],
  [{ city: 'Rosewood', state: '', postalCode: '4150' }, ', Rosewood - 4150'],
  [{}, ''],
])('the address %o reads "%s"', (values, shown) => {
  expect(profile(values).addressString).toBe(shown);
});

// Months count from 0 in `Date`, so 11 is December. On the 30th, 2026 - 1950 = 76 loses one year;
// on the 31st, the birthday itself, it no longer does.
test.each([
  ['1950-12-31', new Date(2026, 11, 30), '75', '31-12-1950'],
  ['1950-12-31', new Date(2026, 11, 31), '76', '31-12-1950'],
  ['1950-03-01', new Date(2026, 1, 28), '75', '01-03-1950'],
  [null, new Date(2026, 1, 28), '', ''],
])('who was born on %s is on %s %s years old', (dateOfBirth, today, age, birthDate) => {
  vi.useFakeTimers({ now: today });
  expect(profile({ dateOfBirth }).ageString).toBe(age);
  expect(profile({ dateOfBirth }).birthDateString).toBe(birthDate);
});

test('an edited copy empties a field with an empty text, and keeps what is not given', () => {
  const edited = profile({ email: 'ada@example.com', phone: '123' }).editUserCopyWith({
    email: '',
    phone: null,
  });
  // Only null and undefined count as not given, so the empty email replaces the old one.
  expect([edited.email, edited.phone, edited.name]).toEqual(['', '123', 'Ada Moss']);
});
