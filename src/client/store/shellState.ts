// The state that a desktop window starts from: packed in the shell, unpacked in the window.
import { pickBy } from 'es-toolkit';
import { type Collection, Map as ImMap, Set as ImSet, isKeyed, List, OrderedMap, OrderedSet } from 'immutable';
import type { QVElement } from '#common/elements/elementModel.ts';
import { toElementRecord, toPlainElement } from '#common/elements/elementRecord.ts';
import type { DesktopIntegration } from '#common/platform/desktopIntegration.ts';
import { getCurrentUserToken } from '../auth/authService.ts';
import { getActiveErrorNoticeId } from '../components/error/errorNoticeSelector.ts';
import type { AsyncResourcesState } from '../utils/services/http/asyncResource/asyncResourceTypes.ts';
import { SocketErrorNoticeId } from '../utils/socket/socketConstants.ts';
import type { RootState } from './storeTypes.ts';

/** These start anew in every page. */
const WINDOW_OWN_PATHS = [
  // Read from the page and its storage, which the shell has not.
  'routing',
  'platform',
  'debug',
  'app.gridSize',
  'app.theme',
  'app.session',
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
  'app.resizing',
  'app.collision',
  'app.attachments',
  'app.canvas',
  'app.tooltip',
  'app.popup',
  'app.elementFilter',
].map((path) => path.split('.'));

/** An ordered collection is also one of the unordered kind, so it stands first. */
const COLLECTIONS = {
  OrderedMap: { is: OrderedMap.isOrderedMap, create: OrderedMap },
  Map: { is: ImMap.isMap, create: ImMap },
  OrderedSet: { is: OrderedSet.isOrderedSet, create: OrderedSet },
  Set: { is: ImSet.isSet, create: ImSet },
  List: { is: List.isList, create: List },
};
type Kind = keyof typeof COLLECTIONS;
const KINDS = Object.keys(COLLECTIONS) as Kind[];

/** Slices mix persistent and plain values. Each says which it was, so no list of them has to be kept up. */
type Packed = { kind: Kind; keys?: unknown[]; items: Packed[] } | { value: unknown };

/** The elements are nearly all of it, and have a way of their own to become records. */
export type ShellState = { elements: QVElement[]; rest: Packed };

function pack(value: unknown): Packed {
  const kind = KINDS.find((name) => COLLECTIONS[name].is(value));
  if (!kind) return { value };
  const collection = value as Collection<unknown, unknown>;
  const items = [...collection.values()].map(pack);
  return { kind, keys: isKeyed(collection) ? [...collection.keys()] : undefined, items };
}

function unpack(packed: Packed): unknown {
  if (!('kind' in packed)) return packed.value;
  const { kind, keys } = packed;
  const items = packed.items.map(unpack);
  const create = COLLECTIONS[kind].create as (items: unknown[]) => unknown;
  return create(keys ? keys.map((key, index) => [key, items[index]]) : items);
}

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
    settled as unknown as ImMap<string, unknown>,
  );
  return { elements: [...state.get('elements').values()].map((record) => toPlainElement(record)), rest: pack(rest) };
}

export function getShellInitialState(bridge: Pick<DesktopIntegration, 'requestStateSync'>): RootState | undefined {
  const answer = bridge.requestStateSync() as ShellState | undefined;
  if (!answer) return undefined;

  const elements = ImMap(answer.elements.map((element) => [element.id, toElementRecord(element)]));
  return (unpack(answer.rest) as ImMap<string, unknown>)
    .set('elements', elements)
    .setIn(['app', 'currentUser', 'isGuest'], !getCurrentUserToken()) as unknown as RootState;
}
