import { memo } from 'react';
import type { ImQVElement } from '#common/elements/elementModel.ts';
import { useAppSelector } from '../store/storeHooks.ts';
import { getAttachedThreadIds } from './attachedComment/attachedCommentsSelector.ts';
// biome-ignore lint/suspicious/noImportCycles: a comment that is attached to an element is an element too
import { AttachedCommentsContainer, ElementContainer, type ElementListingProps } from './ElementContainer.tsx';
import { ElementPresentational, ElementPreviewPresentational } from './ElementPresentational.tsx';
import type { ElementPlacementProps } from './elementViewTypes.ts';
import { ElementErrorBoundary } from './error/ElementErrorBoundary.tsx';
import { getElementByIdSelector } from './selectors/elementSelector.ts';
import './Element.scss';

export type ElementProps = ElementPlacementProps &
  ElementListingProps & {
    /** The record to draw in place of the stored one. */
    element?: ImQVElement;
    /** Whether the element is drawn read-only. */
    isPresentational?: boolean;
  };

function ReadOnlyElement(props: ElementProps) {
  const element = useAppSelector((state) => props.element ?? getElementByIdSelector(state, props));
  const threadIds = useAppSelector((state) => getAttachedThreadIds(state, props));
  const { currentBoardId, gridSize, permissions, isPreview } = props;
  const View = isPreview ? ElementPreviewPresentational : ElementPresentational;

  return (
    element && (
      <View {...props} element={element}>
        {threadIds && (
          <AttachedCommentsContainer {...{ currentBoardId, gridSize, permissions, threadIds }} isPresentational />
        )}
      </View>
    )
  );
}

/** Draws an element of any type. It follows the store by itself, so whoever lists elements hands it ids only. */
export const Element = memo(function Element(props: ElementProps) {
  const { elementId, permissions } = props;
  const isReadOnly = props.isPresentational || props.isPreview;

  return (
    <ElementErrorBoundary elementId={elementId} permissions={permissions} isPresentational={isReadOnly}>
      {isReadOnly ? <ReadOnlyElement {...props} /> : <ElementContainer {...props} />}
    </ElementErrorBoundary>
  );
});
