import { Map as ImMap } from 'immutable';
import { getUserIdFromAction } from '#common/actionUtils.ts';
import { withMergedTexts } from '#common/documentEditor/merge/textBases.ts';
import type {
  ElementAction,
  ElementConvertToCloneAction,
  ElementConvertToCloneRevertAction,
  ElementCreateAction,
  ElementDiffUpdateAction,
  ElementDuplicateContentsAction,
  ElementForceLoadAction,
  ElementUpdate,
  VersionStamp,
} from '#common/elements/elementActionTypes.ts';
import {
  ELEMENT_CONVERT_TO_CLONE,
  ELEMENT_CONVERT_TO_CLONE_REVERT,
  ELEMENT_CREATE,
  ELEMENT_DELETE,
  ELEMENT_DIFF_UPDATE,
  ELEMENT_MOVE_AND_UPDATE,
  ELEMENT_MOVE_MULTI,
  ELEMENT_SET_TYPE,
  ELEMENT_UPDATE,
  ELEMENT_UPDATE_ACL,
} from '#common/elements/elementConstants.ts';
import type {
  ElementContent,
  ElementLocation,
  ImQVElement,
  ImQVElementMap,
  QVElement,
} from '#common/elements/elementModel.ts';
import { toElementRecord, toPlainElement, withContentChanges, withLocation } from '#common/elements/elementRecord.ts';
import { createElementObject } from '#common/elements/elementRegistry.ts';
import { ELEMENTS_LOAD, ELEMENTS_PURGE, ELEMENTS_RESET_SCORES } from '#common/elements/elementsConstants.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import { toCloneContent } from '#common/elements/utils/elementCopyUtils.ts';
import { getContent, getContentField, getTextContent } from '#common/elements/utils/elementPropertyUtils.ts';
import {
  ELEMENT_ICON_SEARCH_COMPLETE,
  ELEMENT_ICON_SEARCH_FAILURE,
  ELEMENT_ICON_SEARCH_START,
} from '#common/icons/iconConstants.ts';
import { readTable } from '#common/table/tableCellDataPropertyUtils.ts';
import { completeExcerpt, lacksLines } from '#common/table/tableExcerpt.ts';
import type { TableExcerpt } from '#common/table/tableTypes.ts';
import { patchContentWithDiff } from '#common/utils/editor/contentDiff/jsonDiffUtil.ts';
import { asObject } from '#common/utils/immutableHelper.ts';
import type { ElementIconSearchAction } from '../actions/elementIconActions.ts';
import type { ElementLoadAction, ElementsLoadAction } from '../actions/elementLoadActions.ts';
import { elementReducerIcons } from './elementReducerIcons.ts';

type Change = (element: ImQVElement) => ImQVElement;

/** Changes an element that the store holds. For any other the change is dropped: it would leave half a record. */
function changeElement(state: ImQVElementMap, id: string, change: Change): ImQVElementMap {
  const element = state.get(id);
  return element ? state.set(id, change(element)) : state;
}

/** A change by somebody: if it does change the element, the record says who made it and when. */
const editElement = (state: ImQVElementMap, id: string, action: ElementAction, change: Change) =>
  changeElement(state, id, (element) => {
    const changed = change(element);
    if (changed === element) return element;
    return withMeta(changed, { modifiedBy: getUserIdFromAction(action), modifiedTime: action.timestamp });
  });

const withMeta = (element: ImQVElement, meta: Record<string, unknown>) =>
  Object.entries(meta).reduce(
    (record, [key, value]) => (value === undefined ? record : record.setIn(['meta', key], value)),
    element,
  );

const withFields = (element: ImQVElement, fields: Partial<QVElement>) =>
  toElementRecord({ ...toPlainElement(element), ...fields }, element);

const withChanges = (element: ImQVElement, changes: ElementContent | undefined) =>
  changes ? withContentChanges(element, asObject<ElementContent>(changes)) : element;

const withPlace = (element: ImQVElement, location?: ElementLocation) =>
  location ? withLocation(element, location) : element;

/** An edit of a table that lacks some of its lines waits until the table has been loaded anew. */
function withTableEdit(element: ImQVElement, tableEdit?: TableExcerpt) {
  if (!tableEdit || lacksLines(readTable(element), tableEdit)) return element;
  return withContentChanges(element, { tableContent: completeExcerpt(tableEdit, readTable(element)) });
}

/** Merges the texts, because edits may cross on the bridge between the desktop window and its shell. */
const withMergedChanges = (element: ImQVElement, { changes, textBases, expected }: Partial<ElementUpdate>) =>
  withChanges(
    element,
    changes &&
      withMergedTexts(asObject<ElementContent>(changes), textBases, (key) => getContentField(element, key), {
        isReplay: !!expected,
      }),
  );

const withUpdate = (element: ImQVElement, update: ElementUpdate) =>
  withMergedChanges(withTableEdit(withPlace(element, update.location), update.tableEdit), update);

/** The version is taken over even when the content was equal, because the service moves on to that version too. */
const withVersion = (element: ImQVElement, { versionId, modifiedVersionId }: VersionStamp = {}) =>
  withMeta(element, { versionId, modifiedVersionId });

function handleLoad(state: ImQVElementMap, { elements }: ElementsLoadAction) {
  return state.withMutations((draft) => {
    for (const [id, element] of Object.entries(elements)) draft.set(id, toElementRecord(element, state.get(id)));
  });
}

function handleCreate(state: ImQVElementMap, action: ElementCreateAction) {
  const element = createElementObject({
    ...action,
    content: asObject<ElementContent>(action.content),
    meta: asObject(action.meta),
  });
  return element ? state.set(action.id, toElementRecord(element, state.get(action.id))) : state;
}

/** A difference to another text than the held one changes nothing, not even the version. */
function handleDiffUpdate(state: ImQVElementMap, action: ElementDiffUpdateAction) {
  const textContent = patchContentWithDiff(getTextContent(state.get(action.id)), action.changes?.textContent);
  if (!textContent) return state;
  return editElement(state, action.id, action, (element) =>
    withVersion(withChanges(element, { textContent }), action.meta),
  );
}

function handleConvertToClone(state: ImQVElementMap, action: ElementConvertToCloneAction) {
  const converted = editElement(state, action.id, action, (element) =>
    withFields(element, {
      elementType: ElementType.CLONE_TYPE,
      content: toCloneContent(getContent(element), action.originalElementId),
    }),
  );
  return changeElement(converted, action.originalElementId, (original) => withChanges(original, { hasClones: true }));
}

function handleConvertToCloneRevert(state: ImQVElementMap, action: ElementConvertToCloneRevertAction) {
  const reverted = editElement(state, action.clonedElementId, action, (element) =>
    withFields(element, {
      elementType: action.clonedElementOriginalType,
      content: action.clonedElementOriginalContent,
    }),
  );
  const hasClones = Boolean(action.originalElementHasClones);
  return changeElement(reverted, action.originalElementId, (original) => withChanges(original, { hasClones }));
}

export function elementsReducer(
  state: ImQVElementMap = ImMap(),
  action: ElementAction | ElementLoadAction | ElementIconSearchAction,
): ImQVElementMap {
  switch (action.type) {
    case ELEMENTS_LOAD:
      return handleLoad(state, action);
    case ELEMENTS_PURGE:
      return state.deleteAll(action.elementIds ?? []);
    case ELEMENT_CREATE:
      return handleCreate(state, action);
    case ELEMENT_DELETE:
      return state.delete(action.id);
    case ELEMENT_UPDATE:
      return (action.updates ?? []).reduce((elements, update) => {
        const edited = editElement(elements, update.id, action, (element) => withUpdate(element, update));
        return changeElement(edited, update.id, (element) => withVersion(element, update.meta));
      }, state);
    case ELEMENT_DIFF_UPDATE:
      return handleDiffUpdate(state, action);
    case ELEMENT_MOVE_MULTI:
      return (action.moves ?? []).reduce(
        (elements, { id, location }) => editElement(elements, id, action, (element) => withLocation(element, location)),
        state,
      );
    case ELEMENT_MOVE_AND_UPDATE:
      return editElement(state, action.id, action, (element) =>
        withChanges(withPlace(element, action.location), action.changes),
      );
    case ELEMENT_SET_TYPE:
      return editElement(state, action.id, action, (element) =>
        withMergedChanges(element.set('elementType', action.elementType), action),
      );
    case ELEMENT_CONVERT_TO_CLONE:
      return handleConvertToClone(state, action);
    case ELEMENT_CONVERT_TO_CLONE_REVERT:
      return handleConvertToCloneRevert(state, action);
    case ELEMENTS_RESET_SCORES:
      return action.scores.reduce(
        (elements, { id, score }) =>
          changeElement(elements, id, (element) => element.setIn(['location', 'position', 'score'], score)),
        state,
      );
    case ELEMENT_UPDATE_ACL:
      return changeElement(state, action.id, (element) => withFields(element, { acl: action.acl }));
    case ELEMENT_ICON_SEARCH_START:
    case ELEMENT_ICON_SEARCH_COMPLETE:
    case ELEMENT_ICON_SEARCH_FAILURE:
      return changeElement(state, action.id, (element) => elementReducerIcons(element, action));
    default:
      action satisfies ElementForceLoadAction | ElementDuplicateContentsAction;
      return state;
  }
}
