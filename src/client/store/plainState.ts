import { isPlainObject, mapValues } from 'es-toolkit';
import { fromJS, Map as ImMap } from 'immutable';
import type { QVElement } from '#common/elements/elementModel.ts';
import { toElementRecord } from '#common/elements/elementRecord.ts';
import type { RootState } from './storeTypes.ts';

/** A store state, or some of its slices, as data that survives JSON and the structured clone. */
export type PlainState = Record<string, unknown>;

/** The values that the reducers keep as plain records. Everything else is persistent at every depth. */
export const PLAIN_STATE_PATHS = [
  'routing',
  'platform',
  'asyncResources',
  'app.boardSummaries',
  'app.boardHierarchies',
  'app.dragging.dropState',
];

/** Leaves out `cache`, which a new store works out from the elements. */
export const toPlainState = (state: RootState): PlainState => state.deleteIn(['cache']).toJS();

const toElementMap = (elements: Record<string, QVElement>) =>
  ImMap(mapValues(elements, (element) => toElementRecord(element)));

/** Paths are keys joined by dots. A slice that is dropped or missing starts from its initial value in the new store. */
export function produceImmutableReducerState(
  state: PlainState,
  plainPaths: readonly string[] = PLAIN_STATE_PATHS,
  droppedPaths: readonly string[] = [],
): RootState {
  const namedPaths = [...plainPaths, ...droppedPaths];

  const convertFields = (fields: PlainState, prefix: string) =>
    ImMap(
      Object.entries(fields)
        .filter(([key]) => !droppedPaths.includes(prefix + key))
        .map(([key, value]) => [key, convert(value, prefix + key)]),
    );

  function convert(value: unknown, path: string): unknown {
    if (plainPaths.includes(path)) return value;
    if (!isPlainObject(value)) return fromJS(value);
    if (path === 'elements') return toElementMap(value);
    // One plain list of ids for each board.
    if (path === 'canvasOrder') return ImMap(value);
    return namedPaths.some((named) => named.startsWith(`${path}.`)) ? convertFields(value, `${path}.`) : fromJS(value);
  }

  return convertFields(state, '') as unknown as RootState;
}
