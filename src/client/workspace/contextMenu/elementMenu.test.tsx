import { fireEvent, render, screen } from '@testing-library/react';
import { Provider } from 'react-redux';
import { expect, it, onTestFinished } from 'vitest';
import { inList, onCanvas } from '#common/elements/testing/elementBuilder.ts';
import { getBackground, getLinkTo, getScore } from '#common/elements/utils/elementPropertyUtils.ts';
import { canvasElementSorter } from '#common/elements/utils/elementSortUtils.ts';
import { PERMISSION_VALUES } from '#common/permissions/permissionConstants.ts';
import { getShownRows, MENU_DIVIDER } from '../../components/contextMenu/contextMenuTypes.ts';
import { selectOnlyElements } from '../../element/selection/selectionActions.ts';
import { dangerouslyUpdatePlatformSingletonDetails, platformSingleton } from '../../platform/platformSingleton.ts';
import { createBoardStore } from '../../testing/boardStore.ts';
import { updateElementAcl } from '../../testing/elementActions.ts';
import { setCurrentUser } from '../../user/currentUserActions.ts';
import { stackAtEnd } from './elementMenuActions.ts';
import { getElementMenuEntries } from './elementMenuEntries.tsx';
import { MenuColorPicker } from './MenuColorPicker.tsx';

function openMenu(ids: string[], permission = 31) {
  const store = createBoardStore(
    ...['a', 'b', 'c'].map((id, score) => ({ id, location: onCanvas('board', 0, 0, score) })),
    { id: 'locked', location: onCanvas('board', 0, 0), content: { locked: true } },
    { id: 'tile', elementType: 'BOARD', location: onCanvas('board', 50, 0) },
    { id: 'clone', elementType: 'CLONE', location: onCanvas('board', 90, 0), content: { linkTo: 'a' } },
    { id: 'unsorted', location: inList('board', 0) },
  );
  store.dispatch(updateElementAcl({ id: 'board', acl: { ada: permission } }));
  store.dispatch(selectOnlyElements({ ids }));

  const rows = getShownRows(getElementMenuEntries({ state: store.getState(), run: store.dispatch, pickColor() {} }));
  const entries = rows.flatMap((row) => (row !== MENU_DIVIDER && 'onSelect' in row ? row : []));
  const choose = (label: string) => entries.find((entry) => entry.label === label)?.onSelect();
  return { ...store, rows, labels: entries.map(({ label }) => label), choose };
}

it.each([
  ['web', 'Open in new tab'],
  ['electron-mac', 'Open'],
] as const)('offers a reader nothing that changes a board (%s)', (appType, openLabel) => {
  const { appType: ownType } = platformSingleton;
  onTestFinished(() => dangerouslyUpdatePlatformSingletonDetails({ appType: ownType }));
  dangerouslyUpdatePlatformSingletonDetails({ appType });
  const { labels, rows } = openMenu(['tile'], 1);
  expect(labels).toEqual([openLabel, 'Copy']);
  expect([rows[0], rows.at(-1)]).not.toContain(MENU_DIVIDER);
});

it.each([
  ['IMAGE', { image: { original: '/tree.png' } }, ['Replace image', 'Crop Image to Fit Dot Grid']],
  ['LINK', { url: 'example.com' }, ['Edit link address', 'Refresh preview']],
] as const)('lets a reader of the board in view edit their own quick notes: %s', (elementType, content, expected) => {
  const store = createBoardStore(
    { id: 'quick', elementType: 'BOARD', acl: { ada: PERMISSION_VALUES.OWNER } },
    { id: 'mine', elementType, location: inList('quick', 0), content },
  );
  store.dispatch(setCurrentUser({ _id: 'ada', quickNotesRootId: 'quick' }));
  store.dispatch(updateElementAcl({ id: 'board', acl: { ada: PERMISSION_VALUES.READ_ONLY } }));
  store.dispatch(selectOnlyElements({ ids: ['mine'] }));
  const rows = getElementMenuEntries({ state: store.getState(), run: store.dispatch, pickColor() {} });
  expect(rows).toEqual(expect.arrayContaining(expected.map((label) => expect.objectContaining({ label }))));
});

it.each([
  [['locked'], 'Unlock position', ['Cut', 'Move to trash', 'Bring to front']],
  [['unsorted'], 'Move to trash', ['Lock position', 'Bring to front']],
  [['a', 'tile'], 'Group into Column', ['Rename', 'Create synced copy']],
])('offers for %j "%s", but none of %j', (ids, offered, withheld) => {
  const { labels } = openMenu(ids);
  expect(labels).toContain(offered);
  expect(labels.filter((label) => withheld.includes(label))).toEqual([]);
});

it.each([
  [['b', 'a'], 'Bring to front', 'cab'],
  [['b', 'c'], 'Send to back', 'bca'],
])('keeps the order within %j on "%s"', (ids, label, expected) => {
  const { choose, element } = openMenu(ids);
  choose(label);
  const score = (id: string) => Number(getScore(element(id)));
  expect(['a', 'b', 'c'].sort((x, y) => score(x) - score(y)).join('')).toBe(expected);
});

it('brings a note in front of one whose stored score is damaged', () => {
  const { dispatch, element } = createBoardStore(
    { id: 'a', location: onCanvas('board', 0, 0) },
    { id: 'damaged', location: onCanvas('board', 0, 0, 1.7e308) },
  );
  dispatch(stackAtEnd([element('a') ?? {}], 'front'));
  expect(canvasElementSorter(element('a'), element('damaged'))).toBeGreaterThan(0);
});

it('ties the synced copy of a clone to the original', () => {
  const { choose, element, selectedIds } = openMenu(['clone']);
  choose('Create synced copy');
  expect(selectedIds()).not.toContain('clone');
  expect(getLinkTo(element(selectedIds()[0]))).toBe('a');
});

it('gives a custom colour to the paper of a sketch, as the presets do', () => {
  const store = createBoardStore({ id: 'sketch', elementType: 'SKETCH', location: onCanvas('board', 0, 0) });
  store.dispatch(selectOnlyElements({ ids: ['sketch'] }));
  render(
    <Provider store={store as never}>
      <div id="app">
        <div className="Workspace workspace-ready" />
      </div>
      <MenuColorPicker target="selection" position={{ x: 0, y: 0 }} onClose={() => {}} />
    </Provider>,
  );
  const field = screen.getByLabelText('Color value');
  fireEvent.change(field, { target: { value: '#ff8800' } });
  fireEvent.keyDown(field, { key: 'Enter' });
  expect(getBackground(store.element('sketch'))?.color).toBe('#ff8800');
});
