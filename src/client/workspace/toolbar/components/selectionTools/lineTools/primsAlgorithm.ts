import type { Margins } from '#common/maths/geometry/geometryTypes.ts';
import { distanceFromAnySide } from '#common/maths/geometry/rect/rectMeasurementUtils.ts';

/**
 * The pairs that join all rectangles over the smallest gaps, each in the order of the list.
 * Of equal gaps, the one found last wins.
 */
export function primsAlgorithm<Node extends Margins>(nodes: readonly Node[]): [Node, Node][] {
  const waiting = nodes.map((node, order) => ({ node, order, neighbour: 0, gap: Number.POSITIVE_INFINITY }));
  const tree: [Node, Node][] = [];
  for (let reached = waiting.shift(); reached && waiting.length > 0; ) {
    let nearest = 0;
    // This loop runs for every pair, so it also finds the next to be reached, and makes no objects.
    for (let index = 0; index < waiting.length; index++) {
      const link = waiting[index];
      const gap = distanceFromAnySide(reached.node, link.node);
      if (gap <= link.gap) {
        link.neighbour = reached.order;
        link.gap = gap;
      }
      if (link.gap <= waiting[nearest].gap) nearest = index;
    }
    [reached] = waiting.splice(nearest, 1);
    const { order, neighbour } = reached;
    tree.push([nodes[Math.min(order, neighbour)], nodes[Math.max(order, neighbour)]]);
  }
  return tree;
}
