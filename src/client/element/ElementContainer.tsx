import { type ReactNode, type RefObject, useContext, useEffect, useRef, useState } from 'react';
import { shallowEqual } from 'react-redux';
import type { ImQVElement } from '#common/elements/elementModel.ts';
import { getContainerComponent, getElementTypeDefinition } from '#common/elements/elementRegistry.ts';
import { getElementType } from '#common/elements/utils/elementPropertyUtils.ts';
import { isBoardLike, isCommentThread, isLine, isTask } from '#common/elements/utils/elementTypeUtils.ts';
import { isInDocumentModeList } from '#common/inList/inListUtils.ts';
import { AnimationLeaveStall } from '../components/animations/AnimationLeaveStall.tsx';
import { AnimationLock } from '../components/animations/AnimationLock.tsx';
import { useMeasureElement } from '../components/measurementsStore/useMeasureElement.ts';
import { lazyView } from '../routing/lazyView.tsx';
import { useAppSelector, useAppStore } from '../store/storeHooks.ts';
import { ElementUserTag } from '../user/userActivity/ElementUserTag.tsx';
import { classNames } from '../utils/classNames.ts';
import { useUpdatedRef } from '../utils/react/useUpdatedRef.ts';
import { WORKSPACE_SECTIONS } from '../workspace/workspaceConstants.ts';
import { ElementActivityIndicator } from './activity/ElementActivityIndicator.tsx';
import { QuickNotesActivityIndicator } from './activity/QuickNotesActivityIndicator.tsx';
import { createElementHandlers } from './createElementHandlers.ts';
import { shouldAttachDragSource, useElementDragSource } from './dnd/useElementDragSource.ts';
import { type ElementContainerState, getElementContainerState } from './elementContainerSelector.ts';
import type { ElementPlacementProps } from './elementViewTypes.ts';
import { getObserverRootOptions } from './elementVisibility/observerRootOptions.ts';
import { useElementContentVisibility } from './elementVisibility/useElementContentVisibility.ts';
import { EnlargedCopyContext } from './enlargedCopy.ts';
import { MissingElementView } from './MissingElementView.tsx';

/** What a list may ask of the elements in it. */
export type ElementListingProps = {
  /** Whether the content stays as it is, because the list is moving. */
  animating?: boolean;
  /** Whether the list itself swaps the elements that are out of view for placeholders. */
  allowElementPlaceholder?: boolean;
  /** What is drawn in place of the type's view. */
  placeholderElement?: ReactNode;
  onVisibilityChange?: (isVisible: boolean) => void;
};

export const AttachedCommentsContainer = lazyView(
  // biome-ignore lint/suspicious/noImportCycles: a comment that is attached to an element is an element too
  () => import('./attachedComment/AttachedCommentsContainer.tsx'),
  'AttachedCommentsContainer',
);

/** How long, in milliseconds, a tile says who had the board, once that person has let go of it. */
const BOARD_TAG_STAY = 700;

type Props = ElementPlacementProps & ElementListingProps;

/** Brings a lone selected element into view. Of many, each would do so as the board draws it. */
function useRevealWhenMountedSelected(nodeRef: RefObject<HTMLElement | null>, isSingleSelected: boolean) {
  const [shouldReveal] = useState(isSingleSelected);
  useEffect(() => {
    const node = nodeRef.current;
    if (shouldReveal && !node?.closest('.is-scrolling, .selection-marquee-active'))
      node?.scrollIntoView?.({ block: 'nearest', inline: 'nearest' });
  }, [nodeRef, shouldReveal]);
}

function InteractiveElement(props: Props & ElementContainerState) {
  const {
    animating,
    allowElementPlaceholder,
    placeholderElement,
    onVisibilityChange,
    isHidden,
    isFilteredOut,
    hasActivity,
    remoteHolderId,
    attachedThreadIds,
    ...viewProps
  } = props;
  const { elementId, element, isFocusedForegroundElement } = props;
  const elementType = getElementType(element);
  const documentMode = isInDocumentModeList(props.inList);
  const isQuickNote = props.boardSection === WORKSPACE_SECTIONS.QUICK_NOTES;

  const nodeRef = useRef<HTMLDivElement>(null);
  const store = useAppStore();
  const latest = useUpdatedRef(viewProps);
  const [handlers] = useState(() => createElementHandlers(latest, store));
  const [isBatchedRenderInProgress, setIsBatchedRenderInProgress] = useState(false);

  const keepsItsBox = props.isEditing && getElementTypeDefinition(elementType)?.keepsBoxWhileEdited?.(element);
  useMeasureElement(nodeRef, {
    ...viewProps,
    shouldMeasure: !documentMode && !keepsItsBox && !isFocusedForegroundElement,
  });
  useElementContentVisibility(nodeRef, {
    elementId,
    // Lists skip the contents of far elements. A canvas takes them off the page altogether.
    enable: !!props.inList && !documentMode && !isLine(element),
    observerRootOptions: getObserverRootOptions(props.boardSection, props.inTrash),
    // Contents with a mark are never skipped: the mark reaches over the edge, and would be cut off.
    setContentVisibility: !allowElementPlaceholder && !isBatchedRenderInProgress && !hasActivity && !attachedThreadIds,
    onVisibilityChange,
  });
  useElementDragSource({
    elementId,
    nodeRef,
    canDrag: !isTask(element) && shouldAttachDragSource({ ...viewProps, documentMode }),
  });
  useRevealWhenMountedSelected(nodeRef, props.isSingleSelected && !isLine(element));

  const View = getContainerComponent(elementType) ?? MissingElementView;
  const userTag = remoteHolderId && !isCommentThread(element) && (
    <ElementUserTag
      elementId={elementId}
      userId={remoteHolderId}
      canTakeOver={props.isEditable}
      isInList={!!props.inList}
      hasPicture={isLine(element)}
    />
  );

  // A drag adds its own classes to this node, without a redraw.
  return (
    <div
      ref={nodeRef}
      className={classNames('Element', { hidden: isHidden, resizing: props.isResizing })}
      data-element-id={elementId}
      data-held={props.isRemotelySelected || undefined}
      data-filtered-out={isFilteredOut || undefined}
    >
      <AnimationLock animating={animating}>
        {placeholderElement ?? (
          <View {...viewProps} {...handlers} setIsBatchedRenderInProgress={setIsBatchedRenderInProgress} />
        )}
      </AnimationLock>
      {attachedThreadIds && (
        <AttachedCommentsContainer
          threadIds={attachedThreadIds}
          currentBoardId={props.currentBoardId}
          gridSize={props.gridSize}
          permissions={props.permissions}
          boardSection={props.boardSection}
        />
      )}
      {hasActivity && <ElementActivityIndicator elementId={elementId} isSelected={props.isSelected} />}
      {isQuickNote && <QuickNotesActivityIndicator element={element} />}
      {isBoardLike(element) ? (
        <AnimationLeaveStall delay={BOARD_TAG_STAY}>{userTag || null}</AnimationLeaveStall>
      ) : (
        userTag
      )}
    </div>
  );
}

/** The interactive element: selected, edited, dragged and measured alike whatever its type. */
export function ElementContainer(ownProps: Props & { element?: ImQVElement }) {
  const props = { ...ownProps, isFocusedForegroundElement: useContext(EnlargedCopyContext) };
  const containerState = useAppSelector((state) => getElementContainerState(state, props), shallowEqual);
  return containerState && <InteractiveElement {...props} {...containerState} />;
}
