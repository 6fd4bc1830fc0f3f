/*
 * Draws a user as a row for lists: avatar, name with the search term marked, an optional badge,
 * and the email address. Somebody without a name is listed by address, which then takes the name's
 * place and is not repeated underneath.
 */
import type { ReactNode } from 'react';
import { AVATAR_SIZES } from '#common/users/userConstants.ts';
import { getFullName, getUserEmail, type MaybeUser } from '#common/users/utils/userPropertyUtils.ts';
import { splitByWordStarts } from '#common/utils/splitByMatches.ts';
import { HighlightedText } from '../HighlightedText.tsx';
import { UserAvatar } from './UserAvatar.tsx';
import './UserDetailsListEntry.scss';

/** The address is in two parts, so that a long one is cut before its domain. */
function UserEntryEmail({ email }: { email?: string }) {
  if (!email) return null;
  const parts = email.split('@');
  // Only an address with exactly one "@" can be split. Anything else is shown whole, with the
  // `domain` class on the single span.
  if (parts.length !== 2) {
    return (
      <span className="UserEntryEmail domain" title={email}>
        {email}
      </span>
    );
  }
  return (
    <span className="UserEntryEmail" title={email}>
      <span>{parts[0]}@</span>
      <span className="domain">{parts[1]}</span>
    </span>
  );
}

type UserDetailsListEntryProps = {
  user: MaybeUser;
  currentlyViewing?: boolean;
  nameBadge?: ReactNode;
  size?: number;
  /** Marked in the name. */
  searchTerm?: string;
};

export function UserDetailsListEntry({
  user,
  currentlyViewing,
  nameBadge,
  size = AVATAR_SIZES.REGULAR_SMALL,
  searchTerm,
}: UserDetailsListEntryProps) {
  // Either may be missing. With neither, the highlighted text is an empty string and no address
  // line is drawn.
  const name = getFullName(user);
  const email = getUserEmail(user);
  return (
    <div className="UserSelectionInputSuggestionsUser">
      <UserAvatar user={user} size={size} activeIndicator={currentlyViewing} />
      <div className="user-details">
        <div className="user-name">
          <HighlightedText
            className="name"
            text={name || email || ''}
            highlightText={searchTerm}
            split={splitByWordStarts}
          />
          {nameBadge}
        </div>
        {name && <UserEntryEmail email={email} />}
      </div>
    </div>
  );
}
