import { noop } from 'es-toolkit';
import { type MouseEvent, useEffect } from 'react';
import { ElementCreationSource } from '#common/elements/elementConstants.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import { getPoint } from '#common/maths/geometry/point.ts';
import { PlatformType } from '#common/platform/platformTypes.ts';
import { createAndEditElement } from '../element/actions/elementEditActions.ts';
import { unlessRefused } from '../element/actions/RefusedEditError.ts';
import { getPlatformDetailsSelector } from '../platform/platformSelector.ts';
import { useAppSelector, useAppStore } from '../store/storeHooks.ts';
import { makeGetCurrentUserSetting } from '../user/currentUserSelector.ts';
import { blockTemplateInteractionSelector, isEditableSelector } from '../workspace/workspaceSelector.ts';
import { getCanvasLocationFromClientPoint } from './utils/canvasCoordinates.ts';

const getDoubleClickSetting = makeGetCurrentUserSetting('enableDoubleClickToCreateNotes');

/** An iPad reports a double tap as a double click only while the document itself listens for one. */
function useIpadDoubleTapFix() {
  const isIpad = useAppSelector((state) => getPlatformDetailsSelector(state).type === PlatformType.ipad);

  useEffect(() => {
    if (!isIpad) return undefined;
    document.addEventListener('dblclick', noop);
    return () => document.removeEventListener('dblclick', noop);
  }, [isIpad]);
}

/** Answers the handler that starts a note where the canvas was double-clicked. */
export function useCanvasDoubleClick() {
  const { dispatch, getState } = useAppStore();
  useIpadDoubleTapFix();

  return ({ clientX, clientY }: MouseEvent) => {
    if (!getDoubleClickSetting(getState())) return;
    if (!isEditableSelector(getState()) || blockTemplateInteractionSelector(getState())) return;
    const location = dispatch(getCanvasLocationFromClientPoint(getPoint(clientX, clientY - 1)));
    if (!location) return;

    const note = { elementType: ElementType.CARD_TYPE, location, creationSource: ElementCreationSource.DOUBLE_CLICK };
    unlessRefused(() => dispatch(createAndEditElement(note)));
  };
}
