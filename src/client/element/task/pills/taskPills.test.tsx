import { act, fireEvent, screen } from '@testing-library/react';
import { mapValues } from 'es-toolkit';
import { expect, it, vi } from 'vitest';
import { openPopup } from '#client/components/popupPanel/popupActions.ts';
import { currentBoardIdSet } from '#client/currentBoard/currentBoardIdActions.ts';
import { useAppSelector } from '#client/store/storeHooks.ts';
import { loadTestElements } from '#client/testing/elementActions.ts';
import { renderWithStores } from '#client/testing/renderWithStores.tsx';
import { userContactsTrackUserIds } from '#client/user/contacts/userContactsActions.ts';
import { setCurrentUser } from '#client/user/currentUserActions.ts';
import { loadUsers } from '#client/user/userActions.ts';
import type { ImQVElement } from '#common/elements/elementModel.ts';
import { getTaskDueDate } from '#common/tasks/taskContent.ts';
import { updateElement } from '../../actions/elementUpdateActions.ts';
import { hidePage } from '../../drafts/testing/hidePage.ts';
import { getElements } from '../../selectors/elementSelector.ts';
import { TaskAssignmentPopupContent } from './assignment/TaskAssignmentPopupContent.tsx';
import { TaskPillsPanel } from './TaskPillsPanel.tsx';
import { closePillPopup, getPillPopupId, removePill, setPillShown, togglePill } from './taskPillActions.ts';

function Pills() {
  const element = useAppSelector((state) => getElements(state).get('task')) as ImQVElement;
  return <TaskPillsPanel elementId="task" element={element} isEditable />;
}

function openDueDate() {
  const { store } = renderWithStores(
    <div id="app">
      <div className="Workspace workspace-ready">
        <Pills />
      </div>
    </div>,
    loadTestElements({ id: 'task', elementType: 'TASK', content: {} }),
    openPopup(getPillPopupId('due-date', 'task')),
    currentBoardIdSet({ boardId: 'board' }),
  );
  return { ...store, getDue: () => getTaskDueDate(getElements(store.getState()).get('task'))?.dueDate };
}

it.each([
  ['en-US', 'SMTWTFS'],
  ['en-GB', 'MTWTFSS'],
])('begins the week as the browser’s language %s does', (language, weekdays) => {
  vi.spyOn(navigator, 'language', 'get').mockReturnValue(language);
  openDueDate();
  const headers = document.querySelectorAll('.calendar-weekday');
  expect(Array.from(headers, ({ textContent }) => textContent).join('')).toBe(weekdays);
});

it('stores the day that was picked by a double click and confirmed, which is another one in UTC by five in the afternoon', () => {
  vi.stubEnv('TZ', 'America/Los_Angeles');
  const { getDue } = openDueDate();
  const getTile = () => document.querySelectorAll<HTMLElement>('.calendar-tile')[41];
  const tile = getTile();
  // The first click leads to the next month, so that the second one meets another day.
  for (const detail of [1, 2]) {
    getTile().focus();
    fireEvent.click(getTile(), { detail });
  }
  expect(document.activeElement).toBe(tile);
  fireEvent.keyDown(tile, { key: 'Enter', repeat: true });
  expect(getDue()).toBeUndefined();
  fireEvent.keyDown(tile, { key: 'Enter' });
  expect(document.activeElement?.textContent, 'the next key goes on from the pill').toMatch(/^Due/);
  expect(Number(getDue()?.slice(8, 10))).toBe(Number(tile.textContent));
  vi.unstubAllEnvs();
});

it('corrects a day by a tap on the next one, however quick', () => {
  openDueDate();
  const getTile = (index: number) => document.querySelectorAll('.calendar-tile')[index];
  fireEvent.click(getTile(41), { detail: 1 });
  for (const detail of [1, 2]) fireEvent.click(getTile(10 + detail), { detail });
  expect(getTile(12).getAttribute('aria-pressed')).toBe('true');
});

it('keeps a picked day on the device until it is stored', async () => {
  const { dispatch, getDue } = openDueDate();
  fireEvent.click(document.querySelectorAll('.calendar-tile')[41]);
  const kept = await hidePage();
  act(() => void dispatch(closePillPopup('due-date', 'task')));
  expect(kept).toMatchObject([{ elementId: 'task', changes: { dueDate: getDue() }, before: { dueDate: null } }]);
  expect(await hidePage()).toEqual([]);
});

it('stores the picked day on closing, but not over one that somebody else chose meanwhile', () => {
  const { dispatch, getDue } = openDueDate();
  const theirs = '2031-05-01T10:00:00.000Z';
  fireEvent.click(document.querySelectorAll('.calendar-tile')[41]);
  expect(getDue()).toBeUndefined();

  act(() => void dispatch(updateElement({ id: 'task', changes: { showDueDate: true, dueDate: theirs } })));
  expect(screen.getByText('Due 1 May 2031')).toBeTruthy();
  act(() => void dispatch(closePillPopup('due-date', 'task')));
  expect(getDue()).toBe(theirs);
});

it.each([
  ['the tool', togglePill],
  ['the cross', removePill],
])('stores a picked day before %s takes it away, so that an undo can bring it back', (_by, remove) => {
  const { dispatch, subscribe, getDue } = openDueDate();
  act(() => void dispatch(setPillShown('due-date', 'task', true)));
  fireEvent.click(document.querySelectorAll('.calendar-tile')[41]);
  const stored: unknown[] = [];
  subscribe(() => stored.push(getDue()));
  act(() => void dispatch(remove('due-date', 'task')));
  expect(stored[0]).toBeTruthy();
  expect(getDue()).toBeUndefined();
});

it.each([
  ['with the "@" that a composing keyboard leaves there', '@be'],
  ['without it', 'be'],
])('offers those first whose first name is typed, %s', (_name, typed) => {
  const names = { anna: 'Änne Berg', ben: 'Ben Zorn', carl: 'Carl Beck', dee: 'Dee Lund' };
  const users = mapValues(names, (displayName, _id) => {
    const name = { givenName: displayName.split(' ')[0], displayName };
    return { _id, email: `${_id}@example.com`, name, isRegistered: true };
  });
  renderWithStores(
    <TaskAssignmentPopupContent elementId="task" />,
    setCurrentUser({ _id: 'eve' }),
    loadUsers(users),
    userContactsTrackUserIds(Object.keys(names)),
  );
  fireEvent.change(screen.getByRole('combobox'), { target: { value: typed } });
  expect(screen.getAllByRole('option').map(({ textContent }) => textContent)).toEqual([
    expect.stringContaining('Ben Zorn'),
    expect.stringContaining('Änne Berg'),
    expect.stringContaining('Carl Beck'),
  ]);
});
