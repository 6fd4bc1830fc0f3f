import { Map as ImMap } from 'immutable';
import type { ElementId, ImQVElement, ImQVElementMap } from '../elementModel.ts';

type ChildQuery = {
  elements: ImQVElementMap;
  elementGraph: Record<ElementId, readonly ElementId[]>;
  parentId: ElementId | undefined;
};

export function getChildElementsFromGraph({ elements, elementGraph, parentId }: ChildQuery): ImQVElementMap {
  const childIds = (parentId && elementGraph[parentId]) || [];
  return ImMap<ElementId, ImQVElement>().withMutations((children) => {
    for (const id of childIds) {
      const child = elements.get(id);
      if (child) children.set(id, child);
    }
  });
}
