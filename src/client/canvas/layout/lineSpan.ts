import { compact } from 'es-toolkit';
import type { ImQVElement, ImQVElementMap } from '#common/elements/elementModel.ts';
import { getParentId } from '#common/elements/utils/elementPropertyUtils.ts';
import { getConnectingElementIds } from '#common/lines/elementConnectionsUtils.ts';
import { LINE_EDGES, type LineEdgeName } from '#common/lines/lineConstants.ts';
import { getEdgeBranch, getLineControl } from '#common/lines/linePropertyUtils.ts';
import { getElementBox, getFreeEnd, type PlaneArea } from './elementBoxes.ts';

/** The box of the canvas element at which the edge ends, or the point of a free edge. */
export function getEdgeArea(elements: ImQVElementMap, line: ImQVElement, edge: LineEdgeName): PlaneArea {
  const holder = getEdgeBranch(elements, line, edge).at(-1);
  return holder ? getElementBox(holder) : getFreeEnd(line, edge, getElementBox(line));
}

type Course = {
  /** The canvas elements at which the line ends. */
  joined: ImQVElement[];
  /** The boxes themselves, which are measured in place. */
  start: PlaneArea;
  end: PlaneArea;
  bulge: number;
  /** The records from which the course was worked out, by id. */
  sources: [string, ImQVElement | undefined][];
  /** The last state in which the sources were found unchanged. */
  checkedIn: ImQVElementMap;
};

// The courses are kept, because every pass of a scroll asks for the span of every line of the board.
const courses = new WeakMap<ImQVElement, Course>();

/** The given id, loaded or not, and those of what holds its element, short of the board. */
function getIdsBelow(elements: ImQVElementMap, id: string, boardId?: string) {
  const ids = new Set([id]);
  // The loop also visits the ids that it adds. One that is there already ends it.
  for (const each of ids) {
    const holderId = getParentId(elements.get(each));
    if (holderId && holderId !== boardId) ids.add(holderId);
  }
  return [...ids];
}

function getCourse(elements: ImQVElementMap, line: ImQVElement): Course {
  const known = courses.get(line);
  if (known?.checkedIn === elements) return known;
  if (known?.sources.every(([id, record]) => elements.get(id) === record)) {
    known.checkedIn = elements;
    return known;
  }

  const control = getLineControl(line);
  const sourceIds = getConnectingElementIds([line]).flatMap((id) => getIdsBelow(elements, id, getParentId(line)));
  const course: Course = {
    joined: compact(LINE_EDGES.map((edge) => getEdgeBranch(elements, line, edge).at(-1))),
    start: getEdgeArea(elements, line, 'start'),
    end: getEdgeArea(elements, line, 'end'),
    bulge: control ? Math.hypot(control.x, control.y) : 0,
    sources: sourceIds.map((id) => [id, elements.get(id)]),
    checkedIn: elements,
  };
  courses.set(line, course);
  return course;
}

export const getJoinedElements = (elements: ImQVElementMap, line: ImQVElement) => getCourse(elements, line).joined;

/** An area that holds the whole line and what it joins. The line's own position is only an origin for its points. */
export function getLineSpan(elements: ImQVElementMap, line: ImQVElement): PlaneArea {
  const { start, end, bulge } = getCourse(elements, line);
  return {
    left: Math.min(start.left, end.left) - bulge,
    top: Math.min(start.top, end.top) - bulge,
    right: Math.max(start.right, end.right) + bulge,
    bottom: Math.max(start.bottom, end.bottom) + bulge,
  };
}
