import {
  getFamilyName,
  getGivenName,
  getUserEmail,
  isInvitedUser,
  isRegisteredUser,
  type MaybeUser,
  userHasImage,
} from './userPropertyUtils.ts';

type Comparator = (a: MaybeUser, b: MaybeUser) => number;

/** Sorts users who pass the test first. */
const preferring =
  (test: (user: MaybeUser) => unknown): Comparator =>
  (a, b) =>
    Number(Boolean(test(b))) - Number(Boolean(test(a)));

const byText =
  (getText: (user: MaybeUser) => string | undefined): Comparator =>
  (a, b) =>
    preferring(getText)(a, b) || (getText(a) ?? '').localeCompare(getText(b) ?? '');

export const sortByLastName = byText(getFamilyName);

/** Gives users without a family name no stable order: lists on screen use `sortByLastName`. */
export const sortByFamilyName: Comparator = (a, b) => (getFamilyName(a) ? sortByLastName(a, b) : 1);

export const sortByStatusAndName: Comparator = (a, b) =>
  preferring(getUserEmail)(a, b) ||
  preferring(isInvitedUser)(b, a) ||
  preferring(isRegisteredUser)(b, a) ||
  sortByFamilyName(a, b);

export const sortByFirstNameThenLast: Comparator = (a, b) =>
  getGivenName(a) || getGivenName(b) ? byText(getGivenName)(a, b) : sortByLastName(a, b);

export const sortByFirstNamePrioritiseImages: Comparator = (a, b) =>
  preferring(userHasImage)(a, b) || sortByFirstNameThenLast(a, b);

/** Finds the query anywhere in the address, or at the start of either name. */
export const filterUser = (query?: string | null) => (user: MaybeUser) => {
  const text = query?.toLowerCase();
  if (!text) return true;
  if (getUserEmail(user)?.toLowerCase().includes(text)) return true;
  return [getGivenName(user), getFamilyName(user)].some((name) => name?.toLowerCase().startsWith(text));
};
