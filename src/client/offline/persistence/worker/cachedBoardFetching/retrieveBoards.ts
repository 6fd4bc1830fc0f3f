import { compact } from 'es-toolkit';
import type { QVElement } from '#common/elements/elementModel.ts';
import {
  getVisibleDescendantElementIds,
  type PersistenceLayerState,
  plElementGraphDataSelector,
} from '../store/persistenceLayerStore.ts';

/** The records of the boards, of what they show, and of the boards that aliases on them lead to. */
export async function retrieveMultiBoardVisibleDescendants(
  boardIds: string[],
  state: PersistenceLayerState,
  readElements: (ids: string[]) => Promise<(QVElement | undefined)[]>,
) {
  const { aliasIdToPhysicalIdMap } = plElementGraphDataSelector(state);
  const descendantIds = boardIds.flatMap((boardId) => getVisibleDescendantElementIds(state, boardId));
  const linkedIds = compact(descendantIds.map((id) => aliasIdToPhysicalIdMap[id]));

  const elements = compact(await readElements([...boardIds, ...descendantIds, ...linkedIds]));
  if (elements.length === 0) throw new Error('No elements found for the requested boards');

  // The database is shared, and another tab may have emptied it.
  const foundIds = new Set(elements.map((element) => element._id));
  if (!descendantIds.every((id) => foundIds.has(id))) throw new Error('Some of the requested elements are gone');
  return elements;
}
