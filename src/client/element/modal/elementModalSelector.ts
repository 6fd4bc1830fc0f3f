import { getSpellCheckStatus } from '#common/electron/electronSelectors.ts';
import { getLinkTo } from '#common/elements/utils/elementPropertyUtils.ts';
import { isClone } from '#common/elements/utils/elementTypeUtils.ts';
import { canWrite } from '#common/permissions/permissionUtil.ts';
import { createShallowSelector } from '#common/utils/selectorFactories.ts';
import { getRemoteHolderId } from '../../remoteActivity/remoteSelectedElementsSelector.ts';
import type { RootState } from '../../store/storeTypes.ts';
import { getIdleOnlineUserIds } from '../../utils/collaboration/remoteUsersSelector.ts';
import { getGridSize } from '../../utils/grid/gridSizeSelector.ts';
import { getUsablePermissions } from '../../utils/permissions/permissionsSelector.ts';
import { AsyncResourceType } from '../../utils/services/http/asyncResource/asyncResourceConstants.ts';
import { getAsyncResourceEntityState } from '../../utils/services/http/asyncResource/asyncResourceSelector.ts';
import { isAsyncEntityError } from '../../utils/services/http/asyncResource/asyncResourceUtils.ts';
import { getRenderedCloneElement } from '../clone/renderedClone.ts';
import { getSelectedElementIdSet } from '../selection/selectedElementsSelector.ts';
import { getElement, getElementByIdSelector, getElements } from '../selectors/elementSelector.ts';

type Props = { elementId: string };

const getRenderedElement = createShallowSelector(
  (state: RootState, props: Props) => getElementByIdSelector(state, props),
  (state: RootState, props: Props) => getElement(getElements(state), getLinkTo(getElementByIdSelector(state, props))),
  (element, original) => (element && isClone(element) ? getRenderedCloneElement(element, original) : element),
);

export const getCurrentElementResourceEntityState = (state: RootState, { elementId }: Props) =>
  getAsyncResourceEntityState(state, AsyncResourceType.elements, elementId);

/** Whether there is an answer. A refusal is one too, but a failed request is not: it says nothing about the element. */
export function getIsCurrentElementFetched(state: RootState, props: Props) {
  const entity = getCurrentElementResourceEntityState(state, props);
  const status = entity?.error?.status ?? 0;
  return !!entity?.fetched || (status >= 400 && status < 500);
}

const hasRequestFailed = (state: RootState, props: Props) =>
  isAsyncEntityError(getCurrentElementResourceEntityState(state, props)) && !getIsCurrentElementFetched(state, props);

/** As on the board, an element is left to whoever is at work on it. */
function getIsRemotelyActive(state: RootState, { elementId }: Props) {
  const holderId = !getSelectedElementIdSet(state).has(elementId) && getRemoteHolderId(state, elementId);
  return !!holderId && !getIdleOnlineUserIds(state).includes(holderId);
}

/** Compare the results of this selector shallowly. */
export function elementModalSelector(state: RootState, props: Props) {
  // The board behind the modal may be another than the element's.
  const permissions = getUsablePermissions(state, props);
  const isRemotelyActive = getIsRemotelyActive(state, props);
  return {
    elementId: props.elementId,
    element: getRenderedElement(state, props),
    isElementSelected: getSelectedElementIdSet(state).has(props.elementId),
    isElementFetched: getIsCurrentElementFetched(state, props),
    hasRequestFailed: hasRequestFailed(state, props),
    permissions,
    isRemotelyActive,
    isEditable: canWrite(permissions) && !isRemotelyActive,
    spellCheck: getSpellCheckStatus(state),
    gridSize: getGridSize(state),
  };
}

export type ElementModalProps = ReturnType<typeof elementModalSelector>;
