// The state that a desktop window starts from: packed in the shell, unpacked in the window.
import { pickBy } from 'es-toolkit';
import { Map as ImMap } from 'immutable';
import type { QVElement } from '#common/elements/elementModel.ts';
import { toElementRecord, toPlainElement } from '#common/elements/elementRecord.ts';
import type { DesktopIntegration } from '#common/platform/desktopIntegration.ts';
import { getCurrentUserToken } from '../auth/authService.ts';
import { getActiveErrorNoticeId } from '../components/error/errorNoticeSelector.ts';
import type { AsyncResourcesState } from '../utils/services/http/asyncResource/asyncResourceTypes.ts';
import { SocketErrorNoticeId } from '../utils/socket/socketConstants.ts';
import { type Packed, type PartialState, packState, unpackState } from './packedState.ts';
import type { RootState } from './storeTypes.ts';

/** The parts of the state that start anew in every page. */
const WINDOW_OWN_PATHS = [
  // Read from the page and its storage, which the shell has not.
  'routing',
  'platform',
  'debug',
  'app.gridSize',
  'app.theme',
  'app.interfaceSettings',
  'app.session',
  'app.appVisibility',
  // Transaction ids start anew with every page, and would join the old steps.
  'undoRedo',
  // Rebuilt from the elements.
  'cache',
  // What the last page's views were in the middle of.
  'local',
  'app.currentBoardId',
  'app.currentlyEditing',
  'app.currentFocus',
  'app.selection',
  'app.dragging',
  'app.dragModifierKeys',
  'app.annotation',
  'app.resizing',
  'app.collision',
  'app.attachments',
  'app.commentsInput',
  'app.canvas',
  'app.serverReconnection',
  'app.tooltip',
  'app.onboarding',
  'app.popup',
  'app.sheet',
  'app.elementFilter',
  'app.preview',
  'app.boardPreview',
  'app.presentation',
].map((path) => path.split('.'));

type ShellState = { elements: QVElement[]; rest: Packed };

/** The answers to the last page's requests will never come, and the new one would wait for them. */
const withoutOpenRequests = (resources: AsyncResourcesState): AsyncResourcesState =>
  Object.fromEntries(
    Object.entries(resources).map(([type, entities]) => [type, pickBy(entities, ({ fetching }) => !fetching)]),
  );

/** A reload clears every modal but one: the socket is the shell's, so a new page does not mend it. */
const listModalPaths = (state: RootState) =>
  getActiveErrorNoticeId(state) === SocketErrorNoticeId.CONNECTION_FAILURE ? [] : [['app', 'modal']];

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

export function getShellInitialState(bridge: Pick<DesktopIntegration, 'requestStateSync'>): RootState | undefined {
  const answer = bridge.requestStateSync() as ShellState | undefined;
  if (!answer) return undefined;

  const elements = ImMap(answer.elements.map((element) => [element.id, toElementRecord(element)]));
  return unpackState(answer.rest)
    .set('elements', elements)
    .setIn(['app', 'currentUser', 'isGuest'], !getCurrentUserToken()) as unknown as RootState;
}
