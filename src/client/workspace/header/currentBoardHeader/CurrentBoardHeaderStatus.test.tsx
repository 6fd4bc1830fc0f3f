import { it } from 'vitest';
import { currentBoardIdSet } from '#client/currentBoard/currentBoardIdActions.ts';
import { loadTestElements } from '#client/testing/elementActions.ts';
import { renderWithStores } from '#client/testing/renderWithStores.tsx';
import { CurrentBoardHeaderStatus } from './CurrentBoardHeaderStatus.tsx';

it('names the parent of a public template, which is no template itself', async () => {
  const content = { isPublicTemplate: true, templateLink: 'empty', templateExampleLink: 'example' };
  const { findByRole } = renderWithStores(
    <CurrentBoardHeaderStatus />,
    loadTestElements({ id: 'parent', elementType: 'BOARD', content }),
    currentBoardIdSet({ boardId: 'parent' }),
  );
  await findByRole('button', { name: 'Public Template' });
});
