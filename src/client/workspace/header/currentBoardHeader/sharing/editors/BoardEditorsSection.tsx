import { useEffect } from 'react';
import { OutboxHint } from '#client/components/emailVerification/OutboxHint.tsx';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import { classNames } from '#client/utils/classNames.ts';
import { useBooleanRatchet } from '#client/utils/react/useBooleanRatchet.ts';
import { ignoreFetchFailure } from '#client/utils/services/http/asyncResource/asyncResource.ts';
import { isBlocked } from '#common/permissions/permissionUtil.ts';
import { BoardEditorListEntry } from './BoardEditorListEntry.tsx';
import { BoardNotificationToggleSettingsRow } from './BoardNotificationToggleSettingsRow.tsx';
import { fetchBoardEditorTimes } from './boardEditorPanelActions.ts';
import { hasOnlyInvite } from './boardEditorPermissionUtils.ts';
import {
  type BoardEditorEntry,
  currentBoardEditorsSelector,
  currentBoardEditorTimesSelector,
} from './boardEditorsSelector.ts';
import './BoardEditorsSection.scss';

export function BoardEditorsSection({ boardId }: { boardId: string }) {
  const dispatch = useAppDispatch();
  const editors = useAppSelector(currentBoardEditorsSelector);
  const times = useAppSelector(currentBoardEditorTimesSelector);
  const isShown = useBooleanRatchet(editors.length > 1);
  const admittedCount = editors.filter(({ permission }) => !isBlocked(permission)).length;

  // Who is on the list, and who of them is here: a change of either makes the times stale.
  const company = editors
    .map(({ userId, currentlyViewing }) => `${userId} ${currentlyViewing}`)
    .sort()
    .join();
  useEffect(() => {
    if (isShown && company) dispatch(fetchBoardEditorTimes(boardId)).catch(ignoreFetchFailure);
  }, [dispatch, boardId, isShown, company]);

  if (!isShown) return null;

  const getTimes = (editor: BoardEditorEntry) => times?.find(({ userId }) => userId === editor.userId);
  return (
    <div className="BoardEditorsSection">
      <h3>Current editors{admittedCount > 1 && ` (${admittedCount})`}</h3>
      <ul className={classNames('BoardEditorList', { 'multi-editors': editors.length > 1 })}>
        {editors.map((editor) => (
          <BoardEditorListEntry key={editor.userId} boardId={boardId} editor={editor} times={getTimes(editor)} />
        ))}
      </ul>
      {editors.some((editor) => hasOnlyInvite(editor, getTimes(editor))) && <OutboxHint />}
      <BoardNotificationToggleSettingsRow boardId={boardId} />
    </div>
  );
}
