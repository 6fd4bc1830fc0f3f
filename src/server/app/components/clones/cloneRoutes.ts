import { uniq } from 'es-toolkit';
import { type ClonesResponse, getClonesRoute } from '#common/api/elementsApi.ts';
import { readFlag, readText } from '../../http/input.ts';
import { forbidden } from '../../http/refusals.ts';
import type { GuestCall, Route } from '../../http/route.ts';
import { createElementAnswer } from '../boards/elementAnswer.ts';
import { getCloneRows, isInUse } from './cloneRows.ts';
import { refreshHasClones } from './hasClones.ts';

function getClones({ params, query, elements, holder, publisher }: GuestCall): ClonesResponse {
  // The path names any instance, even one whose conversion is still on its way. The query names the original.
  const id = readText(query, 'id') ?? params.id ?? '';
  const answer = createElementAnswer(elements, holder);
  const found = elements.getRow(id);
  const clones = getCloneRows(elements, id).sort((a, b) => (a.id < b.id ? -1 : 1));
  if (!found || ![found, ...clones].some(answer.isReadable)) throw forbidden();

  if (readFlag(query, 'check-clone-props')) refreshHasClones({ elements, publish: publisher.publish }, id);

  const original = elements.getRow(id) ?? found;
  const instances = original.state === 'DELETED' ? clones : [original, ...clones];
  const valid = instances.filter((row) => isInUse(elements, row));
  const reachable = valid.filter(answer.isReadable);
  const boardIds = uniq(reachable.flatMap(({ boardId }) => boardId ?? []));

  if (original.state !== 'DELETED') answer.addOriginal(original);
  for (const board of boardIds.flatMap((boardId) => elements.getRow(boardId) ?? [])) {
    if (answer.isReadable(board)) answer.add(board);
  }

  return {
    originalElementId: id,
    instanceCount: instances.length,
    validInstanceCount: valid.length,
    reachableInstanceCount: reachable.length,
    reachableInstanceIds: reachable.map((row) => row.id),
    reachableInstanceBoardCount: boardIds.length,
    reachableInstanceBoardIds: boardIds,
    elements: answer.getRecords(),
  };
}

export const cloneRoutes: Route[] = [
  { method: 'GET', path: getClonesRoute(':id'), access: 'guest', handle: getClones },
];
