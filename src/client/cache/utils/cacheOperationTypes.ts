import type { ElementLike } from '#common/elements/elementModel.ts';

export const CacheOperationType = {
  AddElements: 'AddElements',
  RemoveElements: 'RemoveElements',
  ClearElements: 'ClearElements',
} as const;

export type AddElementsOperation<Element = ElementLike> = {
  type: typeof CacheOperationType.AddElements;
  actionType: string;
  elementIds: string[];
  elements: Element[];
  /** Set when the same action also removed records, as a batch can. */
  removedIds?: string[];
};

export type RemoveElementsOperation = {
  type: typeof CacheOperationType.RemoveElements;
  actionType: string;
  elementIds: string[];
};

export type ClearElementsOperation = { type: typeof CacheOperationType.ClearElements };

/** One change to a mirror of the store's elements. */
export type CacheOperation<Element = ElementLike> =
  AddElementsOperation<Element> | RemoveElementsOperation | ClearElementsOperation;
