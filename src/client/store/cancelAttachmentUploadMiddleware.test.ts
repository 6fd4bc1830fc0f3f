import { expect, it, vi } from 'vitest';
import type { Action } from '#common/actions/actionTypes.ts';
import { createBatchAction } from '#common/actions/batchActions.ts';
import { ELEMENT_DELETE, ELEMENT_MOVE_MULTI } from '#common/elements/elementConstants.ts';
import { registerUpload } from '../element/attachments/runningUploads.ts';
import { cancelAttachmentUploadMiddleware } from './cancelAttachmentUploadMiddleware.ts';
import { createAppStore } from './createAppStore.ts';

const remove = (id: string) => ({ type: ELEMENT_DELETE, id, remote: true });
const moveTo = (section: string) => ({
  type: ELEMENT_MOVE_MULTI,
  moves: [{ id: 'photo', location: { parentId: 'board', section } }],
});

it.each<[string, Action, number]>([
  ['a move to the trash', moveTo('TRASH'), 1],
  [
    "somebody else's batch that trashes and deletes it",
    createBatchAction({ actions: [moveTo('TRASH'), remove('photo')] }),
    1,
  ],
  ['a move on the canvas', moveTo('CANVAS'), 0],
  ['the deletion of another element', remove('note'), 0],
])('cancels an upload, or not, on %s', (_name, action, times) => {
  const cancel = vi.fn();
  const unregister = registerUpload('photo', cancel);
  createAppStore([cancelAttachmentUploadMiddleware]).dispatch(action);
  unregister();
  expect(cancel).toHaveBeenCalledTimes(times);
});
