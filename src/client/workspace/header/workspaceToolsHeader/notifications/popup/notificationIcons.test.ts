import { expect, it } from 'vitest';
import { ElementType } from '#common/elements/elementTypes.ts';
import { getElementTypeIcon } from './notificationIcons.ts';

/** Aliases are counted as boards, clones look like notes, and the last two are never stored. */
const WITHOUT_PICTURE = ['ALIAS', 'CLONE', 'SKELETON', 'UNKNOWN'];

it('tells of each type of element with a picture of its own', () => {
  const types = Object.values(ElementType).filter((type) => !WITHOUT_PICTURE.includes(type));
  expect(types.filter((type) => getElementTypeIcon(type) === 'notification-card')).toEqual(['CARD']);
});
