import type { Shape } from '../geometryTypes.ts';
import { isOverlapping } from './rectComparisonUtils.ts';

/** For every id, the ids whose rectangles overlap its own, in the record's order. */
export function getRectOverlapGraph(rectsById: Record<string, Shape>): Record<string, string[]> {
  const nodes = Object.entries(rectsById).map(([id, rect]) => ({ id, rect, neighbours: [] as string[] }));
  nodes.forEach((node, index) => {
    for (const later of nodes.slice(index + 1)) {
      if (!isOverlapping(node.rect, later.rect)) continue;
      node.neighbours.push(later.id);
      later.neighbours.push(node.id);
    }
  });
  return Object.fromEntries(nodes.map(({ id, neighbours }) => [id, neighbours]));
}
