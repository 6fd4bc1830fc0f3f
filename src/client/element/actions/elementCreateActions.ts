import { partition } from 'es-toolkit';
import { type BatchAction, createBatchAction } from '#common/actions/batchActions.ts';
import type { ElementCreateAction, ElementDeleteAction } from '#common/elements/elementActionTypes.ts';
import { ELEMENT_CREATE, ELEMENT_DELETE } from '#common/elements/elementConstants.ts';
import type { MaybeElement } from '#common/elements/elementModel.ts';
import { createElementObject } from '#common/elements/elementRegistry.ts';
import { getElementId, getElementType, getLocation } from '#common/elements/utils/elementPropertyUtils.ts';
import { isClone } from '#common/elements/utils/elementTypeUtils.ts';
import { getWork } from '#common/elements/utils/expectedElement.ts';
import { getCurrentTime } from '#common/utils/timeUtil.ts';
import { getApplicationPlatformSelector } from '../../platform/platformSelector.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { getCurrentUserId } from '../../user/currentUserSelector.ts';
import { getGestureTransactionId } from '../../utils/undoRedo/undoRedoSelector.ts';
import { getElementByIdSelector } from '../selectors/elementSelector.ts';
import { type ChangeOptions, getChangeFlags } from './changeFlags.ts';
import { getNewElementId } from './elementIdActions.ts';
import { resolveLocations } from './elementMoveActions.ts';

type CreationOptions = Pick<ElementCreateAction, 'sync' | 'timestamp' | 'markAsFetched'>;

export type NewElement = CreationOptions &
  Pick<ElementCreateAction, 'elementType' | 'location' | 'content' | 'meta' | 'acl' | 'creationSource' | 'silent'>;

export type IdentifiedElement = NewElement & ({ id: string } | { id?: undefined; _id: string });

/** The type's default content goes into the action: some of it is random, and every receiver must get the same. */
const buildCreateElementAction = (fields: Omit<ElementCreateAction, 'type'>): ElementCreateAction => ({
  ...fields,
  type: ELEMENT_CREATE,
  content: createElementObject(fields)?.content ?? fields.content,
});

/** The service makes no clone before its original. */
export const withOriginalsFirst = <Each extends Pick<NewElement, 'elementType'>>(elements: Each[]) =>
  partition(elements, ({ elementType }) => !isClone(elementType)).flat();

/** Creates the elements in one batch and one undo step. An element's own options win over the common ones. */
export const createElements =
  ({
    elements,
    sync = true,
    timestamp = getCurrentTime(),
    markAsFetched = false,
    transactionId: givenTransactionId,
  }: CreationOptions & { elements?: IdentifiedElement[]; transactionId?: number }): AppThunk<BatchAction | undefined> =>
  (dispatch, getState) => {
    if (!elements?.length) return undefined;

    const transactionId = givenTransactionId ?? getGestureTransactionId(getState());
    const userId = getCurrentUserId(getState());
    const meta = {
      creator: userId,
      modifiedBy: userId,
      createdTime: timestamp,
      modifiedTime: timestamp,
      platform: getApplicationPlatformSelector(getState()),
    };
    const identified = elements.map((element) => ({
      ...element,
      id: element.id === undefined ? element._id : element.id,
    }));
    const actions = dispatch(resolveLocations(identified)).map((element) =>
      buildCreateElementAction({
        ...element,
        sync: element.sync ?? sync,
        timestamp: element.timestamp ?? timestamp,
        markAsFetched: element.markAsFetched ?? markAsFetched,
        meta: { ...meta, ...element.meta },
        transactionId,
      }),
    );
    return dispatch(
      createBatchAction({
        actions: withOriginalsFirst(actions),
        transactionId,
        sync: actions.some((action) => action.sync),
      }),
    );
  };

/** Creates one element and answers its id. It has no contents yet, so a new board needs no fetch. */
export const createNewElement =
  ({ id, transactionId, ...element }: NewElement & { id?: string; transactionId?: number }): AppThunk<string> =>
  (dispatch) => {
    const elementId = id ?? dispatch(getNewElementId());
    dispatch(createElements({ elements: [{ ...element, id: elementId }], markAsFetched: true, transactionId }));
    return elementId;
  };

export function buildDeleteElementAction(
  element: MaybeElement,
  options: ChangeOptions,
): ElementDeleteAction | undefined {
  const id = getElementId(element);
  const elementType = getElementType(element);
  const location = getLocation(element);
  if (!id || !elementType || !location) return undefined;
  return { type: ELEMENT_DELETE, id, elementType, location, knownWork: getWork(element), ...getChangeFlags(options) };
}

/** Deletes an element for good, past the trash. */
export const deleteElement =
  ({ id, ...options }: ChangeOptions & { id: string }): AppThunk =>
  (dispatch, getState) => {
    const action = buildDeleteElementAction(getElementByIdSelector(getState(), { elementId: id }), options);
    if (action) dispatch(action);
  };
