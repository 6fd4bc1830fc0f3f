/*
 * Lays out the avatar components with sample data, so that their variants can be compared by eye.
 * The specimens cover sizes, the kinds of contents, presence marks, the group and the list rows.
 */
import { AVATAR_SIZES } from '#common/users/userConstants.ts';
import { Specimen } from '../../gallery/Specimen.tsx';
import { SAMPLE_IMAGE, SAMPLE_USERS } from '../../gallery/samples.ts';
import { UserAvatar } from './UserAvatar.tsx';
import { UserAvatarGroup } from './UserAvatarGroup.tsx';
import { UserDetailsListEntry } from './UserDetailsListEntry.tsx';
import { UserName } from './UserName.tsx';

const [mira, tomas] = SAMPLE_USERS;
/**
 * The address is too long for a row on purpose, to show how it is cut. Spread over a named user it
 * lands on the second line; alone, it stands in for the name.
 */
const invited = { email: 'somebody.with.a.very.long.address.that.does.not.fit@lindholm.example' };

/**
 * The avatar without a user shows the guest case. The group's count of 150 exceeds what the bubble
 * can show, so it reads +99.
 */
export const Avatars = () => (
  <>
    <Specimen label="Colours and sizes">
      {SAMPLE_USERS.map((user) => (
        <UserAvatar key={user._id} user={user} size={28} />
      ))}
      {Object.values(AVATAR_SIZES).map((size) => (
        <UserAvatar key={size} user={mira} size={size} />
      ))}
    </Specimen>
    <Specimen label="Picture, guest, first name only, here now, group">
      <UserAvatar user={{ ...mira, image: SAMPLE_IMAGE }} size={32} />
      <UserAvatar size={32} />
      <UserAvatar user={{ name: { givenName: 'Mira' } }} size={32} />
      <UserAvatar user={tomas} size={32} active />
      <UserAvatarGroup users={SAMPLE_USERS} size={28} limit={3} hiddenUserCount={150} />
    </Specimen>
    <Specimen label="Rows and names" stacked>
      <UserDetailsListEntry user={tomas} currentlyViewing />
      <UserDetailsListEntry user={{ ...mira, ...invited }} />
      <UserDetailsListEntry user={invited} />
      <UserName user={mira} />
    </Specimen>
  </>
);
