import { expect, it } from 'vitest';
import { getUserEmail } from '#common/users/utils/userPropertyUtils.ts';
import { filterUserSuggestions, getPossibleSuggestions } from './filterUserSuggestions.ts';

const possibleSuggestions = getPossibleSuggestions({
  users: [
    { _id: '1', email: 'a@mi', shareCount: 1 },
    { _id: '2', email: 'b@mi', shareCount: 2 },
    { _id: '3', email: 'c@x', name: { givenName: 'Mira' } },
    { _id: 'editor', email: 'd@mi' },
  ],
  contacts: [{ email: 'd@mi' }, {}, { email: 'e@mi' }, { email: 'f@mi' }, { email: 'g@mi' }],
  filterUserIds: ['editor'],
});

it.each([
  ['', 'bacef'],
  ['MI', 'cbae'],
  [' ', ''],
])('for %j suggests the people %j', (searchTerm, expected) => {
  const users = filterUserSuggestions({ searchTerm, possibleSuggestions });
  expect(users.map((user) => getUserEmail(user)?.[0]).join('')).toBe(expected);
});
