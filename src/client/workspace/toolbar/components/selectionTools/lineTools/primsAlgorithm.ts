import type { Margins } from '#common/maths/geometry/geometryTypes.ts';
import { distanceFromAnySide } from '#common/maths/geometry/rect/rectMeasurementUtils.ts';

/**
 * The pairs that join all rectangles over the smallest gaps, each in the order of the list.
 * Of equal gaps, the one found last wins.
 */
export function primsAlgorithm<Node extends Margins>(nodes: readonly Node[]): [Node, Node][] {
  const [first, ...others] = nodes.map((node, order) => ({ node, order }));
  if (!first) return [];

  const waiting = others.map((to) => ({ from: first, to, gap: distanceFromAnySide(first.node, to.node) }));
  const tree: [Node, Node][] = [];
  while (waiting.length > 0) {
    const shortest = waiting.reduce((best, link) => (link.gap <= best.gap ? link : best));
    waiting.splice(waiting.indexOf(shortest), 1);

    const { from, to: reached } = shortest;
    tree.push(from.order < reached.order ? [from.node, reached.node] : [reached.node, from.node]);
    for (const link of waiting) {
      const gap = distanceFromAnySide(reached.node, link.to.node);
      if (gap <= link.gap) Object.assign(link, { from: reached, gap });
    }
  }
  return tree;
}
