// The state that a desktop window starts from: packed in the shell, unpacked in the window. When a new shell finds the
// service away, it goes the other way, from the window's snapshot.
import { mapValues, pickBy } from 'es-toolkit';
import { Map as ImMap } from 'immutable';
import { ELECTRON_STATE_HANDED_OVER } from '#common/electron/electronConstants.ts';
import type { QVElement } from '#common/elements/elementModel.ts';
import { toElementRecord, toPlainElement } from '#common/elements/elementRecord.ts';
import type { DesktopIntegration } from '#common/platform/desktopIntegration.ts';
import { getCurrentUserToken } from '../auth/authService.ts';
import { getActiveErrorNoticeId } from '../components/error/errorNoticeSelector.ts';
import { asDue } from '../offline/cache/utils/rebuildPersistedState.ts';
import type {
  AsyncResourceEntities,
  AsyncResourcesState,
} from '../utils/services/http/asyncResource/asyncResourceTypes.ts';
import { SocketErrorNoticeId } from '../utils/socket/socketConstants.ts';
import { type Packed, type PartialState, packState, unpackState } from './packedState.ts';
import type { RootState, SlicePath } from './storeTypes.ts';

/** The parts of the state that start anew in every page. */
const WINDOW_OWN_PATHS: SlicePath[] = [
  // Read from the page and its storage, which the shell has not.
  ['routing'],
  ['platform'],
  ['debug'],
  ['app', 'gridSize'],
  ['app', 'theme'],
  ['app', 'interfaceSettings'],
  ['app', 'session'],
  ['app', 'appVisibility'],
  // A step can be taken back only in the page that has made it.
  ['undoRedo'],
  // Rebuilt from the elements.
  ['cache'],
  // What the last page's views were in the middle of.
  ['local'],
  ['app', 'currentBoardId'],
  ['app', 'currentlyEditing'],
  ['app', 'currentFocus'],
  ['app', 'selection'],
  ['app', 'dragging'],
  ['app', 'dragModifierKeys'],
  ['app', 'annotation'],
  ['app', 'resizing'],
  ['app', 'collision'],
  ['app', 'attachments'],
  ['app', 'commentsInput'],
  ['app', 'canvas'],
  ['app', 'serverReconnection'],
  ['app', 'tooltip'],
  ['app', 'onboarding'],
  ['app', 'popup'],
  ['app', 'sheet'],
  ['app', 'elementFilter'],
  ['app', 'preview'],
  ['app', 'boardPreview'],
  ['app', 'presentation'],
];

type ShellState = { elements: QVElement[]; rest: Packed };

/**
 * The answers to the last page's requests will never come, and the new one would wait for them. What an earlier request
 * has brought stays.
 */
const withoutOpenRequests = (resources: AsyncResourcesState): AsyncResourcesState =>
  mapValues(resources, (entities = {}) =>
    mapValues(pickBy(entities, ({ fetching, fetched }) => !fetching || fetched) as AsyncResourceEntities, (entity) =>
      entity.fetching ? asDue(entity) : entity,
    ),
  );

/** The socket is the shell's, so a new page does not end what keeps its edits waiting. */
const LASTING_NOTICES: (string | undefined)[] = [
  SocketErrorNoticeId.INSUFFICIENT_STORAGE,
  SocketErrorNoticeId.CLOCKS_APART,
];

/** A reload clears every other modal. */
const listModalPaths = (state: RootState): SlicePath[] =>
  LASTING_NOTICES.includes(getActiveErrorNoticeId(state)) ? [] : [['app', 'modal']];

export function getStateForWindow(state: RootState): ShellState {
  const settled = state.set('asyncResources', withoutOpenRequests(state.get('asyncResources')));
  const rest = [...WINDOW_OWN_PATHS, ...listModalPaths(state), ['elements']].reduce(
    (kept, path) => kept.deleteIn(path),
    settled as unknown as PartialState,
  );
  return {
    elements: [...state.get('elements').values()].map((record) => toPlainElement(record)),
    rest: packState(rest),
  };
}

const unpackShellState = ({ elements, rest }: ShellState) =>
  unpackState(rest).set('elements', ImMap(elements.map((element) => [element.id, toElementRecord(element)])));

export function getShellInitialState(bridge: Pick<DesktopIntegration, 'requestStateSync'>): RootState | undefined {
  const answer = bridge.requestStateSync() as ShellState | undefined;
  if (!answer) return undefined;
  return unpackShellState(answer).setIn(
    ['app', 'currentUser', 'isGuest'],
    !getCurrentUserToken(),
  ) as unknown as RootState;
}

export const handOverState = (state: RootState) =>
  ({ type: ELECTRON_STATE_HANDED_OVER, state: getStateForWindow(state) }) as const;
export type StateHandOverAction = ReturnType<typeof handOverState>;

export function takeHandedState(state: RootState, handed: ShellState): RootState {
  const held = state as unknown as PartialState;
  const taken = unpackShellState(handed);
  const app = (held.get('app') as PartialState).merge(taken.get('app') as PartialState);
  return held.merge(taken).set('app', app) as unknown as RootState;
}
