import { expect, it } from 'vitest';
import { getMentionName, getNameAbbreviations } from './mentionUtils.ts';

function toUser(fullName: string) {
  const [givenName, familyName] = fullName.split(' ');
  return { email: 'who@example.com', name: { givenName, familyName } };
}

it.each([
  ['ann lee,Ann Moss,Bo Lee', 'Ann L,Ann M,Bo'],
  ['Ann Lee,Ann Low', 'Ann Lee,Ann Low'],
  ['Ann Lee,Ann Lee', 'Ann,Ann'],
  ['Ann,', 'Ann,who@example.com'],
])('calls %j %j', (people, names) => {
  const users = people.split(',').map(toUser);
  expect(users.map((user) => getMentionName(user, users.flatMap(getNameAbbreviations))).join()).toBe(names);
});
