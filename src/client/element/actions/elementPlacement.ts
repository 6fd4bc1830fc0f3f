import { groupBy } from 'es-toolkit';
import type { ElementLike, ElementLocation, ImQVElementMap } from '#common/elements/elementModel.ts';
import { type ElementScore, getListPlacement } from '#common/elements/listOrderScores/listPlacement.ts';
import { DEFAULT_INCREMENT } from '#common/elements/listOrderScores/scoreCalculator.ts';
import { getHighestScore, isLocationInList, isLocationOnCanvas } from '#common/elements/utils/elementLocationUtils.ts';
import { getParentId, getScore, getSection } from '#common/elements/utils/elementPropertyUtils.ts';

export type PlacementRequest = { id: string; location: ElementLocation };

type Scores = Map<string, number>;
/** Elements that go to one place in a list, one below the other. */
type Run = { index: number | undefined; ids: string[] };

const needsScore = ({ location }: PlacementRequest) =>
  location.position?.score === undefined && (isLocationInList(location) || isLocationOnCanvas(location));

const getSiblings = (elements: ImQVElementMap, { parentId, section }: ElementLocation) =>
  new Map(
    elements.entrySeq().filter(([, element]) => getParentId(element) === parentId && getSection(element) === section),
  );

/** Parts the requests into runs. Equal indexes continue a run, and so do indexes that count on from it. */
function toRuns(requests: PlacementRequest[]): Run[] {
  const runs: Run[] = [];
  for (const { id, location } of requests) {
    const index = location.position?.index;
    const run = runs.at(-1);
    if (run && (index === run.index || (run.index !== undefined && index === run.index + run.ids.length)))
      run.ids.push(id);
    else runs.push({ index, ids: [id] });
  }
  return runs;
}

/** An index counts the list as it is shown, the moved elements included: they stay in it until they are placed. */
function scoreInList(list: Map<string, ElementLike>, requests: PlacementRequest[], location: ElementLocation) {
  const placed: Scores = new Map();
  const reset: Scores = new Map();
  const setScore = (target: Scores, id: string, score: number) => {
    target.set(id, score);
    list.set(id, { id, location: { ...location, position: { score } } });
  };

  for (const { index, ids } of toRuns(requests)) {
    const { scores, resetScores } = getListPlacement(list.values(), index, ids.length);
    for (const { id, score } of resetScores) setScore(placed.has(id) ? placed : reset, id, score);
    for (const [order, id] of ids.entries()) setScore(placed, id, scores[order] ?? 0);
  }
  return { placed, reset };
}

/** An element keeps its layer on its own canvas; a newcomer lands in front. */
function scoreOnCanvas(canvas: Map<string, ElementLike>, requests: PlacementRequest[]) {
  const highest = getHighestScore(canvas.values()) ?? 0;
  const placed: Scores = new Map(
    requests.map(({ id }, order) => [id, getScore(canvas.get(id)) ?? highest + (order + 1) * DEFAULT_INCREMENT]),
  );
  return { placed, reset: new Map<string, number>() };
}

function withScore<Request extends PlacementRequest>(request: Request, score: number | undefined): Request {
  if (score === undefined) return request;
  const { index, ...position } = request.location.position ?? {};
  return { ...request, location: { ...request.location, position: { ...position, score } } };
}

/**
 * Gives a score to every location in a list or on a canvas that has none. Of a list that is not held, only the service
 * knows the end. `resetScores` must be applied first: they are the fresh scores of lists that had no gap left.
 */
export function placeElements<Request extends PlacementRequest>(
  elements: ImQVElementMap,
  requests: Request[],
  isListHeld: (id: string) => boolean = () => true,
) {
  const scores: Scores = new Map();
  const resetScores: ElementScore[] = [];
  const unscored = requests.filter(
    (request) => needsScore(request) && (!isLocationInList(request.location) || isListHeld(request.location.parentId)),
  );
  const byTarget = groupBy(unscored, ({ location }) => `${location.parentId}/${location.section}`);

  for (const group of Object.values(byTarget)) {
    const location = group[0]?.location;
    if (!location) continue;
    const siblings = getSiblings(elements, location);
    const { placed, reset } = isLocationInList(location)
      ? scoreInList(siblings, group, location)
      : scoreOnCanvas(siblings, group);
    for (const [id, score] of placed) scores.set(id, score);
    for (const [id, score] of reset) resetScores.push({ id, score });
  }
  return { placed: requests.map((request) => withScore(request, scores.get(request.id))), resetScores };
}
