import { expect, it } from 'vitest';
import { ONBOARDING_EDUCATION_ALL } from './userEducationConstants.ts';
import { hasSeen, markAsSeen, markAsUnseen } from './userEducationUtil.ts';
import { filterUser, sortByFirstNamePrioritiseImages, sortByStatusAndName } from './utils/userSortUtils.ts';

it('marks and unmarks single explanations', () => {
  expect(markAsSeen(markAsSeen(undefined, 16), 16)).toBe(16);
  expect(markAsUnseen(ONBOARDING_EDUCATION_ALL, 1)).toBe(536870896);
  expect([hasSeen(48, 48), hasSeen(16, 48), hasSeen(undefined, 16)]).toEqual([true, false, false]);
});

it.each([
  {
    compare: sortByStatusAndName,
    sorted: [
      { email: 'a' },
      { email: 'b', isRegistered: true, name: { familyName: 'ash' } },
      { email: 'c', isRegistered: true, name: { familyName: 'Birch' } },
      { email: 'd', isInvited: true },
      {},
    ],
  },
  {
    compare: sortByFirstNamePrioritiseImages,
    sorted: [
      { image: {}, name: { givenName: 'Zoe' } },
      { name: { givenName: 'ann' } },
      { name: { givenName: 'Bob' } },
      { name: { familyName: 'Ash' } },
      {},
    ],
  },
])('orders users by $compare.name', ({ compare, sorted }) => {
  expect([...sorted].reverse().sort(compare)).toEqual(sorted);
});

it.each([
  ['', true],
  ['AN', true],
  ['WORK', true],
  ['bir', true],
  ['irch', false],
])('finds a user by %j: %s', (query, expected) => {
  expect(filterUser(query)({ email: 'x@work.org', name: { givenName: 'ann', familyName: 'Birch' } })).toBe(expected);
});
