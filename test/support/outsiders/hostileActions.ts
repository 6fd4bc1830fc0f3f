import { convertSimpleStringToTiptapContent as toText } from '#common/documentEditor/conversion/convertSimpleString.ts';
import type { JsonContent } from '#common/documentEditor/jsonContent.ts';
import type { ElementAction } from '#common/elements/elementActionTypes.ts';
import { ElementType } from '#common/elements/elementTypes.ts';
import { getWork } from '#common/elements/utils/expectedElement.ts';
import { createContentDiff } from '#common/utils/editor/contentDiff/jsonDiffUtil.ts';
import { ACTION_TYPES } from '#server/app/components/socket/actionHandlers.ts';
import type { Guesses } from './guesses.ts';
import type { Scene } from './scene.ts';

const TYPES = Object.values(ElementType).filter((type) => type !== 'SKELETON' && type !== 'UNKNOWN');
const TAKEN = toText('taken');

/** Makes actions of every kind, as they come from a window that obeys Eve and not the rules. */
export function createHostileActions(scene: Scene, guesses: Guesses) {
  const { service, roll, pick, eve, insiders } = scene;
  const { maybe, pickId, pickBoardId, pickThreadId, pickCommentId, pickNewId, pickPlace } = guesses;
  let step = 0;

  const getStored = (id: string) => service.stores.elements.get(id);
  const makeReactions = () => insiders.map(({ userId }) => ({ userId, emojiCode: '1F44E', timestamp: 1 }));
  const makeContent = () => ({
    ...{ title: 'taken', textContent: TAKEN, linkTo: maybe(pickId()) },
    reactions: pick([undefined, [], makeReactions()]),
  });
  /** She can say that she knows everything, and expects what is there. */
  function makeClaims(id: string) {
    const { location, elementType } = getStored(id) ?? {};
    return { knownWork: maybe(getWork(getStored(id))), expected: maybe({ location, elementType }) };
  }
  const makeUpdate = (id = pickId()) => ({ id, changes: makeContent(), ...makeClaims(id) });
  const makeMove = (id = pickId()) => ({ id, location: pickPlace(), ...makeClaims(id) });
  const makeConversion = (id = pickId()) => ({ id, originalElementId: pickId(), ...makeClaims(id) });

  const elementActions = {
    ELEMENT_CREATE: () => {
      const fields = { location: pickPlace(), content: makeContent(), isReturn: maybe(true) };
      return { id: pickNewId(), elementType: pick(['CLONE', 'ALIAS', ...TYPES]), ...fields };
    },
    ELEMENT_DELETE: (id = pickId()) => ({
      ...{ id, location: maybe(getStored(id)?.location), ...makeClaims(id), isUndoOrRedo: maybe(true) },
    }),
    ELEMENT_UPDATE: () => ({
      updates: [
        { ...makeUpdate(), location: maybe(pickPlace()), ...maybe({ isCloneUpdate: true, cloneId: pickId() }) },
      ],
    }),
    ELEMENT_DIFF_UPDATE: (id = pickId()) => ({
      ...{
        id,
        changes: {
          textContent: createContentDiff((getStored(id)?.content?.textContent ?? TAKEN) as JsonContent, TAKEN),
        },
      },
      ...maybe({ isCloneUpdate: true, cloneId: pickId() }),
    }),
    ELEMENT_MOVE_MULTI: () => ({ moves: [makeMove(), ...(maybe([makeMove()]) ?? [])] }),
    ELEMENT_MOVE_AND_UPDATE: () => ({ ...makeUpdate(), location: pickPlace() }),
    ELEMENT_SET_TYPE: () => ({ ...makeUpdate(), elementType: pick(TYPES) }),
    ELEMENT_CONVERT_TO_CLONE: () => makeConversion(),
    ELEMENT_CONVERT_TO_CLONE_REVERT: () => ({
      ...{ clonedElementId: pickId(), clonedElementOriginalType: pick(TYPES), originalElementId: pickId() },
      clonedElementOriginalContent: makeContent(),
    }),
    ELEMENTS_RESET_SCORES: () => ({ scores: [{ id: pickId(), score: roll(99) }] }),
    ELEMENT_DUPLICATE_CONTENTS: () => {
      const descendants = maybe([{ originalElementId: pickId(), newElementId: pickNewId() }]);
      const copy = { originalElementId: pickId(), newElementId: pickNewId(), newElementLocation: pickPlace() };
      return { elements: [{ ...copy, descendants }] };
    },
    ELEMENT_FORCE_LOAD: () => ({ id: pickId() }),
    ELEMENT_UPDATE_ACL: () => ({ id: pickBoardId(), acl: { [eve.userId]: 31 } }),
  } satisfies Record<ElementAction['type'], () => object>;

  const makeIds = () => ({ id: pickId(), ids: [pickId(), pickId()], userId: pick(insiders)?.userId });
  const makeReading = () => ({ notificationIds: [pickId()], views: [pickId()], commentViews: [], viewedTimestamp: 1 });
  const actions: Record<string, () => object> = {
    ...elementActions,
    ELEMENTS_SELECTED: makeIds,
    ELEMENTS_DESELECTED: makeIds,
    ELEMENTS_DESELECT_ALL: makeIds,
    ELEMENTS_FORCE_REMOTE_DESELECT: makeIds,
    ELEMENT_EDIT_START: makeIds,
    ELEMENT_EDIT_COMPLETE: makeIds,
    COMMENTS_ADD: () => ({ _id: `cm_${pickNewId()}`, threadId: pickThreadId(), text: TAKEN }),
    COMMENTS_UPDATE: () => ({ _id: pickCommentId(), text: TAKEN }),
    COMMENTS_DELETE: () => ({ _id: pickCommentId() }),
    COMMENTS_TYPING_PING: () => ({ threadId: pickThreadId() }),
    COMMENTS_TYPING_STOP: () => ({ threadId: pickThreadId() }),
    USER_NAVIGATE: () => ({ newBoardId: pickBoardId(), previousBoardId: pickBoardId(), persist: true }),
    USER_ACTIVITY_HEARTBEAT: makeIds,
    USER_UPDATE: () => ({ changes: { rootBoardId: pickBoardId(), role: 'ADMIN' } }),
    USER_NOTIFICATIONS_CHECKED: makeReading,
    USER_QUICK_NOTES_CHECKED: makeReading,
    USER_ENABLE_EXPERIMENT: makeIds,
    NOTIFICATIONS_MARK_SEEN: makeReading,
    NOTIFICATIONS_MARK_OBSERVED: makeReading,
    NOTIFICATIONS_MARK_ALL_SEEN: makeReading,
    NOTIFICATIONS_MARK_ELEMENTS_SEEN: makeReading,
    NOTIFICATIONS_REMOVE: makeReading,
    BOARD_NOTIFICATION_PREFERENCES_SET: () => ({ boardId: pickBoardId(), preferences: { subscribed: true } }),
    LOG: () => ({ monitoring: { operation: 'taken' } }),
  };
  // It would only end her own session.
  const missing = ACTION_TYPES.filter((type) => type !== 'LOGOUT' && !Object.hasOwn(actions, type));
  if (missing.length > 0) throw new Error(`Eve does not know yet how to send ${missing}.`);

  function makeAction() {
    const type = pick(Object.keys(roll(8) > 0 ? elementActions : actions)) ?? '';
    return { type, sync: true, ...actions[type]() };
  }
  const asBatch = (payload: object[]) => ({ type: 'BATCH_ACTION_TYPE', sync: true, payload });

  /** As an undo or a redo, perhaps of what somebody else has done. */
  function asReplay(payload: object[]) {
    const maker = { step: roll(step + 1), user: { clientId: pick(['window', 'another']) } };
    return { ...asBatch(payload.map((each) => ({ ...each, ...maker }))), ...maker, isReplay: true };
  }

  /** `heard` is what others have done. */
  return (heard: readonly object[]) => {
    step += 1;
    const repeated = pick(heard.slice(-20));
    const choice = roll(10);
    if (choice === 0 && repeated) return { ...repeated, remote: undefined, sync: true };
    if (choice === 1 && repeated) return asReplay([{ ...repeated, remote: undefined }]);
    if (choice === 2) return asReplay([makeAction(), makeAction()]);
    if (choice === 3) return asBatch([makeAction(), makeAction()]);
    return makeAction();
  };
}
