import {
  getElementTemplateExampleLink,
  getElementTemplateLink,
  getTemplateStatusText,
} from '#common/templates/templateUtil.ts';
import { LinkButton } from '../../../../components/buttons/LinkButton.tsx';
import { getCurrentBoard } from '../../../../currentBoard/currentBoardIdSelector.ts';
import { navigateToBoard } from '../../../../routing/navigationActions.ts';
import { useAppDispatch, useAppSelector } from '../../../../store/storeHooks.ts';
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
