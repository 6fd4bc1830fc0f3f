import { minBy } from 'es-toolkit';
import type { Shape } from '#common/maths/geometry/geometryTypes.ts';
import { distanceFromAnySide } from '#common/maths/geometry/rect/rectMeasurementUtils.ts';

/**
 * The pairs that join all rectangles over the smallest gaps (Prim's algorithm), each in the order of the list.
 * Of equal gaps, the one found last wins.
 */
export function getSpanningTree<Node extends Shape>(nodes: readonly Node[]): [Node, Node][] {
  const [first, ...others] = nodes.map((node, order) => ({ node, order }));
  if (!first) return [];

  let waiting = others.map((to) => ({ from: first, to, gap: distanceFromAnySide(first.node, to.node) }));
  const tree: [Node, Node][] = [];
  while (true) {
    const shortest = minBy(waiting.toReversed(), ({ gap }) => gap);
    if (!shortest) return tree;

    const { from, to: reached } = shortest;
    tree.push(from.order < reached.order ? [from.node, reached.node] : [reached.node, from.node]);
    waiting = waiting
      .filter((link) => link !== shortest)
      .map((link) => {
        const gap = distanceFromAnySide(reached.node, link.to.node);
        return gap <= link.gap ? { from: reached, to: link.to, gap } : link;
      });
  }
}
