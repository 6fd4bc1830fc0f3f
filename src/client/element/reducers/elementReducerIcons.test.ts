import { expect, it } from 'vitest';
import { getIcon } from '#common/elements/utils/elementPropertyUtils.ts';
import { asObject } from '#common/utils/immutableHelper.ts';
import { createBoardStore } from '../../testing/boardStore.ts';
import { iconSearchFailed, iconSearchStarted } from '../actions/elementIconActions.ts';

it.each([{ id: 'house', svg: 'AAAA' }, null])('leaves the icon %j as it was after a search without result', (icon) => {
  const store = createBoardStore({ id: 'trip', elementType: 'BOARD', content: { icon } });
  const readIcon = () => asObject(getIcon(store.element('trip'))) ?? null;

  store.dispatch(iconSearchStarted('trip'));
  expect(readIcon()).toEqual({ ...icon, fetching: true });

  store.dispatch(iconSearchFailed('trip'));
  expect(readIcon()).toEqual(icon);
});
