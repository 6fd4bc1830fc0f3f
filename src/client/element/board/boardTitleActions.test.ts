import { beforeEach, expect, it, vi } from 'vitest';
import { onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { getContent } from '#common/elements/utils/elementPropertyUtils.ts';
import { createBoardStore } from '../../testing/boardStore.ts';
import { undoAction } from '../../utils/undoRedo/undoRedoActions.ts';
import { createDuplicates } from '../actions/elementCopyActions.ts';
import { deleteElement } from '../actions/elementCreateActions.ts';
import { renameBoard } from './boardTitleActions.ts';

const searchForIcon = vi.hoisted(() => vi.fn());
vi.mock('../../components/elementIcon/elementIconService.ts', () => ({ searchForIcon }));

const settle = () => new Promise((resolve) => setTimeout(resolve));

function setUp(content: object = {}) {
  const tile = { elementType: 'BOARD', location: onCanvas('board') } as const;
  const store = createBoardStore(
    { ...tile, id: 'new', content: { title: 'New Board', icon: null, color: null, ...content } },
    { ...tile, id: 'neighbour', content: { icon: { id: 'tree' } } },
  );
  return {
    store,
    rename: (title: string) => store.dispatch(renameBoard({ element: store.element('new'), title, transactionId: 7 })),
    read: () => getContent(store.element('new')),
  };
}

beforeEach(() => {
  searchForIcon.mockReset().mockResolvedValue({ data: { icons: [{ id: 'tree' }, { id: 'flower' }] } });
});

it('gives a newly named board a colour and an icon that no neighbour has, all in one undo step', async () => {
  const { store, rename, read } = setUp();
  rename('Garden');
  await settle();
  expect(read()).toEqual({ title: 'Garden', color: expect.any(String), icon: { id: 'flower' } });

  store.dispatch(undoAction());
  expect(read()).toEqual({ title: 'New Board', color: null, icon: null });
});

it('takes the letters of the title when the search fails, and keeps a chosen colour', async () => {
  searchForIcon.mockRejectedValue(new Error('offline'));
  const { rename, read } = setUp({ color: 'GREY' });
  rename('Kitchen garden');
  await settle();
  expect(read()).toMatchObject({ color: 'GREY', icon: { string: 'KG' } });
});

it('sets no icon when the naming is undone before the search answers', async () => {
  const { store, rename, read } = setUp();
  rename('Garden');
  store.dispatch(undoAction());
  await settle();
  expect(read()).toEqual({ title: 'New Board', color: null, icon: null });
});

it('lets neither a copy nor a board that was deleted meanwhile wait for an icon for ever', async () => {
  const { store, rename } = setUp();
  rename('Garden');
  const copy = { originalElementId: 'new', newElementId: 'copy', newElementLocation: onCanvas('board') };
  store.dispatch(createDuplicates([copy]));
  store.dispatch(deleteElement({ id: 'new' }));
  await settle();
  store.dispatch(undoAction());
  for (const id of ['copy', 'new'])
    expect(getContent(store.element(id)), id).toMatchObject({ title: 'Garden', icon: null });
});

it.each([[{ icon: { id: 'star' } }], [{ title: 'Yard' }]])('changes only the title of a board with %j', (content) => {
  const { rename, read } = setUp(content);
  const before = read();
  rename('Garden');
  expect(read()).toEqual({ ...before, title: 'Garden' });
});
