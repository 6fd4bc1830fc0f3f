export type MaybeNode = Node | null | undefined;

export const isDomElement = (node: MaybeNode): node is Element => node?.nodeType === Node.ELEMENT_NODE;

/** The search begins with the node itself. */
export const findFirstDomAncestor =
  <Found extends Node = Node>(test: ((node: Node) => node is Found) | ((node: Node) => unknown)) =>
  (start: MaybeNode): Found | null => {
    for (let node = start; node; node = node.parentNode) {
      if (test(node)) return node as Found;
    }
    return null;
  };

export const getClosestDomElement = findFirstDomAncestor<Element>(isDomElement);

/** The element itself, and then those around it. */
export function getDomElementAncestors(start: Element | null | undefined): Element[] {
  const ancestors: Element[] = [];
  for (let element = start; element; element = element.parentElement) ancestors.push(element);
  return ancestors;
}
