import { isEqual } from 'es-toolkit';
import { scrollNearEdges } from '#client/canvas/dnd/edgeScroll.ts';
import { getClientPoint } from '#client/utils/dom/domEventUtil.ts';
import type { Point } from '#common/maths/geometry/geometryTypes.ts';
import type { CellCoords } from '#common/table/tableTypes.ts';

type ClientPoint = { clientX: number; clientY: number };

export const getRowNodes = (grid: Element) => [...grid.querySelectorAll<HTMLElement>('.TableRow')];

export const getCellNode = (grid: Element, { row, col }: CellCoords): Element | undefined =>
  getRowNodes(grid)[row]?.children[col];

/** The cell under a point of the window; for a point outside the table, the nearest. */
export function getCellAtPoint(grid: Element, { clientX, clientY }: ClientPoint): CellCoords {
  const rows = getRowNodes(grid);
  const find = (nodes: Element[], hasBegun: (box: DOMRect) => boolean) =>
    Math.max(
      0,
      nodes.findLastIndex((node) => hasBegun(node.getBoundingClientRect())),
    );
  return {
    row: find(rows, ({ top }) => top <= clientY),
    col: find([...rows[0].children], ({ left }) => left <= clientX),
  };
}

type DragHandlers = {
  onMove: (event: PointerEvent) => void;
  /** Gets false when the drag was called off. */
  onEnd?: (isCompleted: boolean) => void;
};

/** Follows the mouse, or the finger, from a press to its release. */
export function followPointer({ onMove, onEnd }: DragHandlers) {
  const listening = new AbortController();
  const options = { capture: true, signal: listening.signal };

  function end(isCompleted: boolean) {
    listening.abort();
    onEnd?.(isCompleted);
  }

  function follow(event: PointerEvent) {
    // Without a pressed button, the release went to somebody else, such as the player of another site.
    if (event.buttons === 0) end(true);
    else onMove(event);
  }

  function cancelOnEscape(event: KeyboardEvent) {
    if (event.key !== 'Escape') return;
    event.stopPropagation();
    end(false);
  }

  window.addEventListener('pointermove', follow, options);
  window.addEventListener('pointerup', () => end(true), options);
  // After a tap the browser reports a press of the mouse, and the finger is up already.
  window.addEventListener('mouseup', () => end(true), options);
  window.addEventListener('pointercancel', () => end(false), options);
  window.addEventListener('keydown', cancelOnEscape, options);
}

/** Reports each cell that the pointer enters after a press. Near an edge of its view, the board scrolls. */
export function followPointerOverCells(
  grid: Element,
  start: CellCoords,
  { onEnter, onEnd }: Pick<DragHandlers, 'onEnd'> & { onEnter: (cell: CellCoords) => void },
) {
  const viewport = grid.closest('[data-scrollable]');
  let last = start;
  let pointer: Point | null = null;

  function update() {
    if (!grid.isConnected || !pointer) return;
    const cell = getCellAtPoint(grid, { clientX: pointer.x, clientY: pointer.y });
    if (!isEqual(cell, last)) onEnter(cell);
    last = cell;
  }

  /** Beyond the table's end there is nothing to scroll to. The headers, before its start, lead as far as the cells. */
  function getPointerOnGrid() {
    const { left, right, top, bottom } = grid.getBoundingClientRect();
    if (!pointer || pointer.x > right || pointer.y > bottom) return null;
    return { x: Math.max(pointer.x, left), y: Math.max(pointer.y, top) };
  }

  viewport?.addEventListener('scroll', update);
  followPointer({
    onMove(event) {
      pointer = getClientPoint(event);
      update();
      if (viewport && !isEqual(last, start)) scrollNearEdges(viewport, getPointerOnGrid);
    },
    onEnd(isCompleted) {
      pointer = null;
      viewport?.removeEventListener('scroll', update);
      onEnd?.(isCompleted);
    },
  });
}
