import { type Ref, useEffect, useRef, useState } from 'react';
import { difference, getPoint } from '#common/maths/geometry/point.ts';
import { getElementTemplateLink } from '#common/templates/templateUtil.ts';
import { CmsEntityId } from '../../cms/cmsConstants.ts';
import { fetchCmsData } from '../../cms/cmsService.ts';
import { StyledButton } from '../../components/buttons/StyledButton.tsx';
import { CheckboxInput } from '../../components/form/fields/CheckboxInput.tsx';
import { BoardOperationSpinner } from '../../components/loaders/BoardOperationSpinner.tsx';
import { visibleBoardIdSet } from '../../currentBoard/currentBoardIdActions.ts';
import { showDuplicationFailure } from '../../element/duplicate/elementDuplicateService.ts';
import { getElement, getElements } from '../../element/selectors/elementSelector.ts';
import { useAppDispatch, useAppSelector } from '../../store/storeHooks.ts';
import { copyTemplateBoardContents, fetchTemplateBoard } from '../../templates/templateActions.ts';
import { useEscapeLayer } from '../../utils/keyboard/useEscapeLayer.ts';
import { ignoreFetchFailure } from '../../utils/services/http/asyncResource/asyncResource.ts';
import { selectHasSocketLostConnection, selectIsSocketConnected } from '../../utils/socket/socketConnectionSelector.ts';
import { BoardPreviewCanvas } from '../boardPreview/BoardPreviewCanvas.tsx';
import { BoardTemplatePickerBody } from './BoardTemplatePickerBody.tsx';
import { getTemplateCatalogue } from './boardTemplatePickerSelector.ts';

/** Covers the empty canvas with the template, for as long as it is mounted. */
function TemplatePreview({ boardId, ref }: { boardId: string; ref: Ref<HTMLDivElement> }) {
  const dispatch = useAppDispatch();
  const isConnected = useAppSelector(selectIsSocketConnected);

  // Without a connection the first try fails, and the next is due when it returns.
  useEffect(() => {
    dispatch(fetchTemplateBoard(boardId)).catch(ignoreFetchFailure);
  }, [dispatch, boardId, isConnected]);

  useEffect(() => {
    dispatch(visibleBoardIdSet({ boardId }));
    return () => void dispatch(visibleBoardIdSet({ boardId: null }));
  }, [dispatch, boardId]);

  return (
    <div ref={ref} className="TemplatePreview">
      <div inert>
        <BoardPreviewCanvas key={boardId} boardId={boardId} />
      </div>
    </div>
  );
}

/** Where the preview draws the template's zero point, counted from its corner, which is also that of the canvas. */
function readPlanePlace(preview: HTMLElement | null) {
  const plane = preview?.querySelector('.canvas-translation');
  return preview && plane ? difference(preview.getBoundingClientRect(), plane.getBoundingClientRect()) : getPoint(0, 0);
}

export function BoardTemplatePickerPopup({ boardId, close }: { boardId: string; close: () => void }) {
  const dispatch = useAppDispatch();
  const catalogue = useAppSelector(getTemplateCatalogue);
  const [selectedTemplateId, selectTemplate] = useState<string | null>(null);
  const [keepsExamples, setKeepsExamples] = useState(true);
  const [isCopying, setIsCopying] = useState(false);
  const previewRef = useRef<HTMLDivElement>(null);
  const isConnected = useAppSelector(selectIsSocketConnected);
  const isOffline = useAppSelector(selectHasSocketLostConnection);

  const templateBoardId = catalogue.templates.find(({ id }) => id === selectedTemplateId)?.templateBoardId;
  const emptyTwinId = useAppSelector((state) =>
    getElementTemplateLink(getElement(getElements(state), templateBoardId)),
  );
  const isCleared = !keepsExamples && !!emptyTwinId;
  const shownBoardId = isCleared ? emptyTwinId : templateBoardId;

  useEscapeLayer(!isCopying, close);
  useEffect(() => {
    dispatch(fetchCmsData(CmsEntityId.TEMPLATES)()).catch(ignoreFetchFailure);
  }, [dispatch, isConnected]);

  function apply() {
    if (!shownBoardId) return close();
    setIsCopying(true);
    dispatch(copyTemplateBoardContents(shownBoardId, boardId, readPlanePlace(previewRef.current))).catch((error) => {
      setIsCopying(false);
      dispatch(showDuplicationFailure(error));
    });
  }

  return (
    <>
      {shownBoardId && <TemplatePreview ref={previewRef} boardId={shownBoardId} />}
      <aside className="BoardTemplatePickerPopup" aria-label="Templates" inert={isCopying}>
        <h2>Start from a template</h2>
        <BoardTemplatePickerBody {...{ catalogue, selectedTemplateId, selectTemplate }} />
        <CheckboxInput
          className="ClearTemplateTooggle"
          name="keep-example-content"
          checked={!isCleared}
          disabled={!emptyTwinId}
          onChange={setKeepsExamples}
          label={<label htmlFor="keep-example-content">Keep example content</label>}
        />
        {isOffline && <p>Templates need a connection.</p>}
        {isCopying ? (
          <BoardOperationSpinner className="BoardTemplatePickerCopyLoader">
            {isCleared ? 'Clearing template...' : 'Copying template...'}
          </BoardOperationSpinner>
        ) : (
          <StyledButton className="primary full-width" disabled={isOffline && !!shownBoardId} onClick={apply}>
            {shownBoardId ? 'Use this template' : 'Start empty'}
          </StyledButton>
        )}
      </aside>
    </>
  );
}
