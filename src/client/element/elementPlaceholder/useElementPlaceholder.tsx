import { type RefObject, useEffect, useState } from 'react';
import { isColumn, isLine } from '#common/elements/utils/elementTypeUtils.ts';
import { useAppStore } from '../../store/storeHooks.ts';
import type { ElementPlacementProps } from '../elementViewTypes.ts';
import { getObserverRootOptions } from '../elementVisibility/observerRootOptions.ts';
import { observeVisibility } from '../elementVisibility/observeVisibility.ts';
import { getElementByIdSelector } from '../selectors/elementSelector.ts';
import { ElementPlaceholder } from './ElementPlaceholder.tsx';
import type { ListPlaceholders } from './listPlaceholders.ts';

export type PlaceholderOptions = {
  /** What the list knows of undrawn children. Without it the element is always drawn. */
  placeholders?: ListPlaceholders;
  startsVisible?: boolean;
  /** Whether the element is edited, or selected alone: it stays drawn however far the list is scrolled. */
  isInHand?: boolean;
};

/** Answers what stands in for the element while its row is far from view, and nothing while it is to be drawn. */
export function useElementPlaceholder(
  rowRef: RefObject<HTMLElement | null>,
  props: ElementPlacementProps & PlaceholderOptions,
) {
  const { elementId, placeholders } = props;
  const { getState } = useAppStore();
  const [isVisible, setIsVisible] = useState(props.startsVisible ?? true);
  const rootOptions = getObserverRootOptions(props.boardSection, props.inTrash);

  useEffect(() => {
    if (!placeholders || !rowRef.current || typeof IntersectionObserver === 'undefined') return undefined;
    return observeVisibility(rowRef.current, rootOptions, (isNowVisible) => {
      placeholders.onElementVisibilityChange(elementId, isNowVisible);
      setIsVisible(isNowVisible);
    });
  }, [rowRef, elementId, placeholders, rootOptions]);

  if (!placeholders || isVisible || props.isInHand) return undefined;

  // The element is read, not followed: thousands of rows that nobody sees must cost an action nothing.
  const element = getElementByIdSelector(getState(), { elementId });
  if (!element || isLine(element) || isColumn(element)) return undefined;

  const height = placeholders.getPlaceholderHeight(element, props.gridSize);
  return <ElementPlaceholder elementId={elementId} element={element} height={height} />;
}
