import { objectConstructorFn as constructBoard } from '#common/boards/index.ts';
import type { ElementLocation } from '#common/elements/elementModel.ts';
import { buildTrashLocation } from '#common/elements/utils/elementLocationUtils.ts';
import { ExperimentId } from '#common/experiments/experimentsConstants.ts';
import { PERMISSION_VALUES } from '#common/permissions/permissionConstants.ts';
import { USER_ROLES } from '#common/users/userConstants.ts';
import { ONBOARDING_EDUCATION_ALL } from '#common/users/userEducationConstants.ts';
import { createAccount } from '#server/app/components/users/createAccount.ts';
import type { StoredUser } from '#server/app/components/users/userStore.ts';
import type { Stores } from '#server/app/serviceContext.ts';
import { addSampleNotes, getSampleText } from './sampleNotes.ts';
import { addSampleDigest, addSampleSignUps, addSampleStaffData } from './sampleStaffData.ts';

type Person = {
  email: string;
  name: [given: string, family: string];
  description: string;
  fields: Partial<StoredUser>;
};

export const SAMPLE_PEOPLE = {
  admin: {
    email: 'admin@quorvine.example',
    name: ['Alex', 'Okafor'],
    description: 'administrator',
    fields: { role: USER_ROLES.ADMIN },
  },
  staff: {
    email: 'staff@quorvine.example',
    name: ['Sam', 'Ferreira'],
    description: 'staff',
    fields: { role: USER_ROLES.STAFF },
  },
  owner: {
    email: 'mira@quorvine.example',
    name: ['Mira', 'Lindholm'],
    description: 'owns the shared board; board search is on',
    fields: { flags: { [ExperimentId.boardSearch]: true, [ExperimentId.boardSearchIndexComplete]: true } },
  },
  editor: {
    email: 'jonas@quorvine.example',
    name: ['Jonas', 'Adeyemi'],
    description: 'edits the shared board; text conversion is off',
    fields: { flags: { [ExperimentId.tiptapConversion]: false } },
  },
} satisfies Record<string, Person>;

function addPerson(stores: Stores, { email, name: [givenName, familyName], fields }: Person, passwordHash: string) {
  const user = createAccount(stores, { email, givenName, familyName, subscribeToProductUpdates: false }, passwordHash);
  stores.users.update(user._id, { isEmailVerified: true, education: ONBOARDING_EDUCATION_ALL, ...fields });
  return { userId: user._id, homeId: user.rootBoardId ?? '', quickNotesId: user.quickNotesRootId ?? '' };
}

export const addSampleData = (stores: Stores, passwordHash: string) =>
  stores.db.transaction(() => {
    const admin = addPerson(stores, SAMPLE_PEOPLE.admin, passwordHash);
    const staff = addPerson(stores, SAMPLE_PEOPLE.staff, passwordHash);
    const editor = addPerson(stores, SAMPLE_PEOPLE.editor, passwordHash);
    const { userId, homeId, quickNotesId } = addPerson(stores, SAMPLE_PEOPLE.owner, passwordHash);
    const meta = { creator: userId, modifiedBy: userId, createdTime: Date.now() };

    function addSharedBoard(title: string, location: ElementLocation) {
      const boardId = stores.ids.nextElementId();
      const acl = { [userId]: PERMISSION_VALUES.OWNER, [editor.userId]: PERMISSION_VALUES.FULL_ACCESS };
      stores.elements.save({ ...constructBoard({ content: { title }, meta, acl }), _id: boardId, location });
      addSampleNotes(stores, { boardId, userId, count: 9 });
      return boardId;
    }

    addSampleNotes(stores, { boardId: homeId, userId, count: 4 });
    addSharedBoard('Old floor plan', buildTrashLocation({ currentBoardId: homeId, addedDate: meta.createdTime }));
    stores.elements.save({
      _id: stores.ids.nextElementId(),
      elementType: 'CARD',
      location: { parentId: quickNotesId, section: 'INBOX', position: { score: 0 } },
      content: { textContent: getSampleText(1) },
      meta: { ...meta, platform: 'iPhone app' },
    });
    const position = { x: 82, y: 4, score: 0 };
    const sharedBoardId = addSharedBoard('Courtyard', { parentId: homeId, section: 'CANVAS', position });
    addSampleStaffData(stores, userId, sharedBoardId);
    addSampleDigest(stores, staff, admin.userId);
    addSampleSignUps(stores, passwordHash);
    return { sharedBoardId };
  });
