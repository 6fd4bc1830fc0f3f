import { screen, waitFor } from '@testing-library/react';
import { expect, it } from 'vitest';
import type { QVElement } from '#common/elements/elementModel.ts';
import { toElementRecord } from '#common/elements/elementRecord.ts';
import { loadTestElements } from '../../testing/elementActions.ts';
import { renderWithStores } from '../../testing/renderWithStores.tsx';
import { setCurrentUser } from '../../user/currentUserActions.ts';
import { asyncResourceFetchError } from '../../utils/services/http/asyncResource/asyncResourceActions.ts';
import { attachmentSetData } from '../attachments/attachmentActions.ts';
import { Board } from './Board.tsx';

const OWN = { ada: 63 };
const IN_TRASH = { parentId: 'home-trash', section: 'TRASH' } as const;

it.each<[string, Partial<QVElement>, string | null, string[], string]>([
  ['BOARD', { acl: OWN }, null, [], '0 cards'],
  [
    'BOARD',
    { acl: { ...OWN, bob: 15 }, content: { published: true } },
    null,
    ['Read-only link enabled', 'Shared'],
    '0 cards',
  ],
  ['BOARD', { acl: {} }, 'BOARD_PASSWORD_PROTECTED', [], 'Protected'],
  ['ALIAS', { acl: { bob: 63, ada: 15 } }, null, ['Shortcut', 'Shared'], '0 cards'],
  ['ALIAS', { acl: { bob: 15 } }, 'BOARD_PASSWORD_PROTECTED', ['Shortcut', 'Password protected'], 'Protected'],
  ['ALIAS', { acl: { ada: 15 } }, 'BOARD_DELETED', ['Shortcut', 'Deleted'], 'Deleted'],
  ['ALIAS', { acl: { ada: 1 }, location: IN_TRASH }, null, ['Shortcut', 'Shared'], 'In the trash'],
  ['ALIAS', { acl: OWN, location: IN_TRASH }, null, ['Shortcut'], 'In the trashRestore'],
  ['ALIAS', { acl: { ada: 15 } }, 'BOARD_ACCESS_DENIED', ['Shortcut', 'Access denied'], 'Access denied'],
])('the %s tile of %j after error %s is marked %j and reads "%s"', (type, fields, code, marks, text) => {
  const board = { id: 'plan', elementType: 'BOARD', ...fields } as const;
  const element = toElementRecord(
    type === 'BOARD' ? board : { id: 'alias', elementType: 'ALIAS', content: { linkTo: 'plan' } },
  );
  const { container } = renderWithStores(
    <Board elementId="tile" element={element} currentBoardId="home" gridSize={10} />,
    setCurrentUser({ _id: 'ada' }),
    loadTestElements({ id: 'home', elementType: 'BOARD', acl: OWN }, board),
    asyncResourceFetchError('boards', code ? [{ id: 'plan', code }] : [], 1),
  );

  expect(screen.queryAllByRole('img').map((mark) => mark.getAttribute('aria-label'))).toEqual(marks);
  expect(container.querySelector('.ElementContentsTag')?.textContent).toBe(text);
});

it('shows its new picture while that is on its way', async () => {
  const { container } = renderWithStores(
    <Board
      elementId="plan"
      element={toElementRecord({ id: 'plan', elementType: 'BOARD' })}
      currentBoardId="home"
      gridSize={10}
    />,
    attachmentSetData('plan', { dataUri: 'data:,pond' }),
  );
  await waitFor(() => expect(container.querySelector('.BoardImage img')?.getAttribute('src')).toBe('data:,pond'));
});
