import {
  getFamilyName,
  getFullName,
  getGivenName,
  getUserEmail,
  getUserId,
} from '#common/users/utils/userPropertyUtils.ts';
import { fold } from '#common/utils/foldText.ts';
import { prop } from '#common/utils/immutableHelper.ts';

/** A user or a contact, plain or as the store holds it. */
export type Candidate = object;

const MAX_MOST_SHARED = 5;
const MAX_MATCHES = 4;

const getShareCount = (user: Candidate) => prop<number>('shareCount', user) ?? 0;
const shareCountComparator = (a: Candidate, b: Candidate) => getShareCount(b) - getShareCount(a);

function getScore(user: Candidate, searchTerm: string) {
  const begins = (name: string | undefined) => !!name && fold(name).startsWith(searchTerm);
  return (
    (begins(getGivenName(user)) ? 5 : 0) +
    (begins(getFamilyName(user)) ? 5 : 0) +
    (begins(getFullName(user)) ? 2 : 0) +
    (fold(getUserEmail(user) ?? '').includes(searchTerm) ? 1 : 0)
  );
}

export type CandidateSources = {
  users: readonly Candidate[];
  contacts?: readonly Candidate[];
  filterUserIds?: readonly string[];
};

/** A contact who is a user is offered as that user or, when the user is left out, not at all. */
export function getPossibleSuggestions({ users, contacts = [], filterUserIds = [] }: CandidateSources) {
  const userEmails = new Set(users.map((user) => getUserEmail(user)));
  return [
    ...users.filter((user) => !filterUserIds.includes(getUserId(user) ?? '')),
    ...contacts.filter((contact) => getUserEmail(contact) && !userEmails.has(getUserEmail(contact))),
  ];
}

export function filterUserSuggestions({
  searchTerm,
  possibleSuggestions,
}: {
  searchTerm?: string;
  possibleSuggestions: readonly Candidate[];
}) {
  if (!searchTerm) return possibleSuggestions.toSorted(shareCountComparator).slice(0, MAX_MOST_SHARED);
  const phrase = fold(searchTerm);
  return possibleSuggestions
    .map((user) => ({ user, score: getScore(user, phrase) }))
    .filter(({ score }) => score > 0)
    .sort((a, b) => b.score - a.score || shareCountComparator(a.user, b.user))
    .slice(0, MAX_MATCHES)
    .map(({ user }) => user);
}
