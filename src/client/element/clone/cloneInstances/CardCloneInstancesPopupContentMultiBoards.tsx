import type { MouseEvent } from 'react';
import { Button } from '#client/components/buttons/Button.tsx';
import { Icon } from '#client/components/icons/Icon.tsx';
import { getCurrentBoardId } from '#client/currentBoard/currentBoardIdSelector.ts';
import { navigateToBoard } from '#client/routing/navigationActions.ts';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import { getCurrentUserRootBoardId } from '#client/user/currentUserSelector.ts';
import { hasCommandModifier } from '#client/utils/keyboard/keyboardUtility.ts';
import { getTitle } from '#common/elements/utils/elementPropertyUtils.ts';
import { BreadcrumbIcon } from '../../board/BreadcrumbIcon.tsx';
import { getElementByIdSelector } from '../../selectors/elementSelector.ts';

function CloneInstanceBoardEntry({ boardId }: { boardId: string }) {
  const dispatch = useAppDispatch();
  const board = useAppSelector((state) => getElementByIdSelector(state, { elementId: boardId }));
  const isRoot = useAppSelector(getCurrentUserRootBoardId) === boardId;

  const open = (event: MouseEvent) =>
    dispatch(navigateToBoard({ boardId, keepSelection: false, newTab: hasCommandModifier(event) }));

  return (
    <Button className="CloneInstanceBoardEntry" onClickFn={open}>
      <BreadcrumbIcon element={board} isRoot={isRoot} />
      <span className="title">{getTitle(board)}</span>
      <Icon name="chevron-right" />
    </Button>
  );
}

export function CardCloneInstancesPopupContentMultiBoards({ boardIds }: { boardIds: readonly string[] }) {
  const currentBoardId = useAppSelector(getCurrentBoardId);
  return (
    <div className="CardCloneInstancesPopupContentMultiBoards">
      {boardIds.map((id) => id !== currentBoardId && <CloneInstanceBoardEntry key={id} boardId={id} />)}
    </div>
  );
}
