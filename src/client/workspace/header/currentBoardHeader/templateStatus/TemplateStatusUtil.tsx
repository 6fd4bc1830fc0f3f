import { LinkButton } from '#client/components/buttons/LinkButton.tsx';
import { getCurrentBoard } from '#client/currentBoard/currentBoardIdSelector.ts';
import { navigateToBoard } from '#client/routing/navigationActions.ts';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import {
  getElementTemplateExampleLink,
  getElementTemplateLink,
  getTemplateStatusText,
} from '#common/templates/templateUtil.ts';
import './TemplateStatusUtil.scss';

/** Leads from an example to its template, and from a template to its example. */
export function TemplateStatusUtil() {
  const dispatch = useAppDispatch();
  const board = useAppSelector(getCurrentBoard);
  const boardId = getElementTemplateLink(board) || getElementTemplateExampleLink(board);
  const text = getTemplateStatusText(board);

  return (
    <div className="TemplateStatusUtil">
      {boardId ? <LinkButton onClick={() => dispatch(navigateToBoard({ boardId }))}>{text}</LinkButton> : text}
    </div>
  );
}
