import { useEffect, useState } from 'react';
import { getCreatedTime } from '#common/elements/utils/elementPropertyUtils.ts';
import { getElementTemplateExampleLink, isTemplatePublicParentBoard } from '#common/templates/templateUtil.ts';
import { getUserSetting } from '#common/users/utils/userPropertyUtils.ts';
import { getCurrentTime, HOUR } from '#common/utils/timeUtil.ts';
import { StyledButton } from '../../components/buttons/StyledButton.tsx';
import { FormInput } from '../../components/form/fields/FormInput.tsx';
import { getCurrentBoard } from '../../currentBoard/currentBoardIdSelector.ts';
import { useAppDispatch, useAppSelector } from '../../store/storeHooks.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { getCurrentUser } from '../../user/currentUserSelector.ts';
import { onboardingStepPassed } from '../onboarding/onboardingActions.ts';
import { TEMPLATE_PICKER_STEP } from '../onboarding/onboardingConstants.ts';
import { BoardTemplatePickerPopup } from './BoardTemplatePickerPopup.tsx';
import './BoardTemplatePickerPopup.scss';

/** The picker comes unasked only once: not again when the last card of the board is removed. */
const offeredBoardIds = new Set<string>();

const opensUnasked = (state: RootState) =>
  !!getUserSetting(getCurrentUser(state), 'enableTemplatePicker') &&
  getCurrentTime() - (getCreatedTime(getCurrentBoard(state)) ?? 0) < HOUR;

const BoardTemplatePickerPublicParentPopup = ({ templateId }: { templateId: string }) => (
  <aside className="BoardTemplatePickerPublicParentPopup BoardTemplatePickerPopup">
    <h2>Public template</h2>
    <label htmlFor="template-id">Template id (for the catalogue):</label>
    <FormInput className="template-id" name="template-id" readOnly value={templateId} />
  </aside>
);

export function BoardTemplatePickerContainer({ boardId }: { boardId: string }) {
  const dispatch = useAppDispatch();
  const board = useAppSelector(getCurrentBoard);
  const isNew = useAppSelector(opensUnasked);
  const [isOpen, setIsOpen] = useState(isNew && !offeredBoardIds.has(boardId));
  useEffect(() => void offeredBoardIds.add(boardId), [boardId]);

  function decline() {
    setIsOpen(false);
    dispatch(onboardingStepPassed(TEMPLATE_PICKER_STEP));
  }

  if (isTemplatePublicParentBoard(board))
    return <BoardTemplatePickerPublicParentPopup templateId={getElementTemplateExampleLink(board) ?? ''} />;
  if (isOpen) return <BoardTemplatePickerPopup boardId={boardId} close={decline} />;
  return (
    <StyledButton className="BoardTemplatePickerButton thin" onClick={() => setIsOpen(true)}>
      Start from a template
    </StyledButton>
  );
}
