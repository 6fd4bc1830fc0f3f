import { expect, it, vi } from 'vitest';
import { commentsLoad } from '#common/comments/commentActions.ts';
import { convertSimpleStringToTiptapContent as say } from '#common/documentEditor/conversion/convertSimpleString.ts';
import type { JsonContent } from '#common/documentEditor/jsonContent.ts';
import { buildElementRecord } from '#common/elements/testing/elementBuilder.ts';
import { PERMISSION_VALUES } from '#common/permissions/permissionConstants.ts';
import { renderWithStores } from '../../testing/renderWithStores.tsx';
import { CommentThread } from './CommentThread.tsx';

vi.mock('../../analytics/errorReporting.ts');

it('shows the other comments beside one that cannot be shown', () => {
  const marks = [{ type: 'textMention', attrs: { userId: { toString: 1 } } }];
  const broken = { type: 'doc', content: [{ type: 'paragraph', content: [{ type: 'text', text: 'Elm', marks }] }] };
  const texts = { oak: say('Oak'), elm: broken as unknown as JsonContent, ash: say('Ash') };
  const comments = Object.entries(texts).map(([_id, text], createdAt) => [
    _id,
    { _id, threadId: 'thread', userId: 'ada', text, createdAt },
  ]);
  renderWithStores(
    <CommentThread
      elementId="thread"
      element={buildElementRecord({ id: 'thread', elementType: 'COMMENT_THREAD' })}
      currentBoardId="board"
      gridSize={10}
      permissions={PERMISSION_VALUES.READ_ONLY}
    />,
    commentsLoad({ comments: Object.fromEntries(comments) }),
  );

  const lines = [...document.querySelectorAll('.comments > *')].map(({ textContent }) => textContent);
  expect(lines).toEqual([expect.stringMatching(/Oak$/), 'This comment cannot be shown', expect.stringMatching(/Ash$/)]);
});
