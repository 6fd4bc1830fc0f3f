import { unlessRefused } from '#client/element/actions/RefusedEditError.ts';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import { isEditableSelector } from '#client/workspace/workspaceSelector.ts';
import { getEditorJsonText } from '#common/documentEditor/richContentQueries.ts';
import { branchSingular } from '#common/utils/stringUtil.ts';
import { keepLostTexts } from '../lostTextActions.ts';
import { BOARD_IS_FULL, ErrorActions, type ErrorContentProps } from './errorContentParts.tsx';
import { LostFiles } from './LostFiles.tsx';
import { RefusedEdits } from './RefusedEdits.tsx';

export function LostTextErrorContent(notice: ErrorContentProps) {
  const { lostTexts = [], isBoardFull, lostFiles, close } = notice;
  const dispatch = useAppDispatch();
  const isForHome = useAppSelector((state) => isBoardFull || !isEditableSelector(state));

  function keep() {
    unlessRefused(() => {
      dispatch(keepLostTexts(lostTexts, isBoardFull));
      close?.();
    });
  }

  const keepText = branchSingular('Keep as a new note', 'Keep as new notes', lostTexts.length);
  return (
    <>
      <h2>What you wrote could not be saved</h2>
      <p>
        {isBoardFull
          ? BOARD_IS_FULL
          : 'Someone has deleted or changed the note, you can no longer edit it, or it is too long.'}{' '}
        This is your text:
      </p>
      <div className="lost-texts">
        {lostTexts.map((text, index) => (
          <blockquote key={index}>{getEditorJsonText(text)}</blockquote>
        ))}
      </div>
      <LostFiles lostFiles={lostFiles} />
      <RefusedEdits {...notice} />
      <ErrorActions
        actions={[
          { text: isForHome ? 'Keep on your home board' : keepText, func: keep },
          { text: 'Throw away', func: () => close?.() },
        ]}
      />
    </>
  );
}
