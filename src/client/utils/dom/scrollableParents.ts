/*
 * Tells whether an element can scroll, by its computed overflow or by a data attribute that marks
 * a scrolling section.
 */
import { findFirstDomAncestor, isDomElement, type MaybeNode } from './domTraversalUtils.ts';

const scrolls = (overflow: string) => overflow === 'auto' || overflow === 'scroll';

export function isDomElementScrollable(node: MaybeNode): boolean {
  if (!isDomElement(node)) return false;
  const { overflow, overflowX, overflowY } = getComputedStyle(node);
  return [overflow, overflowX, overflowY].some(scrolls);
}

/**
 * Goes by the style alone, so an element whose content still fits answers true as well.
 */
export const canDomElementBecomeVerticallyScrollable = (element: Element | null | undefined) =>
  !!element && scrolls(getComputedStyle(element).overflowY);

export const findScrollableDomParent = findFirstDomAncestor<HTMLElement>(isDomElementScrollable);

export const getParentScrollableSection = (element: Element | null | undefined) =>
  element?.closest<HTMLElement>('[data-scrollable="true"]') ?? null;
