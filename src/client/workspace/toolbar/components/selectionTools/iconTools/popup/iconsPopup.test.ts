import { expect, it, vi } from 'vitest';
import { popupSelector } from '#client/components/popupPanel/popupOpenSelector.ts';
import { getRenderedElements } from '#client/element/selection/selectedElementsSelector.ts';
import { getElements } from '#client/element/selectors/elementSelector.ts';
import { createBoardStore } from '#client/testing/boardStore.ts';
import { getContent, getIcon, getImage } from '#common/elements/utils/elementPropertyUtils.ts';
import { IconPopupMode } from '../iconToolConstants.ts';
import { getIconList, getIconModes } from './iconListUtils.ts';
import { findIcons, setIconPopupMode, updateElementsIcon } from './iconsPopupActions.ts';

const searchForIcon = vi.hoisted(() => vi.fn());
vi.mock('#client/components/elementIcon/elementIconService.ts', () => ({ searchForIcon }));

function setUp() {
  const store = createBoardStore(
    { id: 'tile', elementType: 'BOARD', content: { title: 'Herb  Garden', image: { original: '/herbs.png' } } },
    { id: 'alias', elementType: 'ALIAS', content: { linkTo: 'tile' } },
  );
  return { store, tile: store.element('tile'), getState: () => popupSelector('icons')(store.getState()) };
}

it.each([
  [10, 'p0 p1 p2 p3 p4 p5 p6 p7'],
  [3, 'p0 p1 p2 HG H G A B'],
])('recommends eight icons when %i are found, and none before the answer', async (count, expected) => {
  const { store, tile, getState } = setUp();
  searchForIcon.mockResolvedValue({
    data: { icons: Array.from({ length: count }, (_, index) => ({ id: `p${index}` })) },
  });

  const search = store.dispatch(findIcons({ query: 'herb garden' }));
  expect(getIconList(getState(), IconPopupMode.DEFAULT, tile)).toBeUndefined();
  await search;
  const icons = getIconList(getState(), IconPopupMode.DEFAULT, tile);
  expect(icons?.map(({ id, string }) => string ?? id).join(' ')).toBe(expected);
});

it('stops waiting when a search fails', async () => {
  const { store, tile, getState } = setUp();
  searchForIcon.mockRejectedValue(new Error('Offline'));
  await store.dispatch(findIcons({ query: 'tree' }));
  expect(getIconList(getState(), 'tree', tile)).toEqual([]);
});

it("lists a board's own last five searches, newest first", () => {
  const { store, tile, getState } = setUp();
  for (const mode of [...'abcdef', IconPopupMode.LETTERS, 'c']) store.dispatch(setIconPopupMode({ mode, id: 'tile' }));
  store.dispatch(setIconPopupMode({ mode: 'other', id: 'alias' }));
  expect(getIconModes(getState(), tile).map(({ title }) => title)).toEqual([
    ...'cfedb',
    'Recommended',
    'Letters & numbers',
  ]);
});

it("shows an alias's chosen icon in place of its board's image, which the board keeps", () => {
  const { store, tile } = setUp();
  const getShown = () => getRenderedElements(['alias'], getElements(store.getState()));
  store.dispatch(updateElementsIcon({ id: 'tree' }, getShown()));
  expect([getIcon(getShown().first()), getImage(getShown().first())]).toEqual([{ id: 'tree' }, null]);
  expect(getContent(store.element('tile'))).toEqual(getContent(tile));
});
