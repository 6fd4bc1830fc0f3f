import { type MouseEvent, useRef } from 'react';
import { validateElementTypeEditPermission } from '#common/elements/utils/elementTypePermissionsUtils.ts';
import type { PermissionValue } from '#common/permissions/permissionUtil.ts';
import { DefaultErrorRenderer } from '../../components/error/DefaultErrorRenderer.tsx';
import { GrammarlyErrorRenderer } from '../../components/error/GrammarlyErrorRenderer.tsx';
import { useAppSelector, useAppStore } from '../../store/storeHooks.ts';
import { classNames } from '../../utils/classNames.ts';
import { stopEventPropagation } from '../../utils/dom/domUtil.ts';
import { markEventAsHandled } from '../../utils/react/handledEvents.ts';
import { useElementDragSource } from '../dnd/useElementDragSource.ts';
import { handleSelectionModeSelectElement } from '../selection/elementSelectionActions.ts';
import { getSelectedElementIdSet } from '../selection/selectedElementsSelector.ts';
import { getEventSelectionMode } from '../selection/selectionUtils.ts';
import { getElementByIdSelector } from '../selectors/elementSelector.ts';
import { isGrammarlyError } from './grammarlyUtils.ts';
import './ElementErrorRenderer.scss';

export type FailedElement = { elementId: string; permissions?: PermissionValue; isPresentational?: boolean };

type Props = FailedElement & { error?: unknown; isSelected?: boolean };

const getErrorDetails = ({ elementId, error }: Props) =>
  `Element ID: ${elementId}\nError: ${String(error)}\nStack: ${error instanceof Error ? error.stack : undefined}`;

const ElementErrorRenderer = (props: Props) =>
  isGrammarlyError(props.error) ? (
    <GrammarlyErrorRenderer<FailedElement> {...props} getErrorDetails={getErrorDetails} />
  ) : (
    <DefaultErrorRenderer<FailedElement>
      {...props}
      className={classNames('ElementErrorRenderer ElementSheet', { selected: props.isSelected })}
      heading="Something went wrong within this card"
      getErrorDetails={getErrorDetails}
    />
  );

const KEEP_FROM_CANVAS = { onMouseDown: markEventAsHandled, onDoubleClick: stopEventPropagation };

/** A broken element can still be selected and dragged, to be moved aside or deleted. */
function ElementContainerErrorRenderer(props: Props) {
  const { elementId, permissions } = props;
  const nodeRef = useRef<HTMLDivElement>(null);
  const { dispatch } = useAppStore();
  const isSelected = useAppSelector((state) => getSelectedElementIdSet(state).has(elementId));
  const isEditable = useAppSelector((state) =>
    validateElementTypeEditPermission(permissions, getElementByIdSelector(state, { elementId })),
  );
  useElementDragSource({ elementId, nodeRef, canDrag: isEditable });

  function select(event: MouseEvent) {
    if (isEditable) dispatch(handleSelectionModeSelectElement(elementId, getEventSelectionMode(event)));
  }

  return (
    <div
      ref={nodeRef}
      className="Element ElementContainerErrorRenderer"
      data-element-id={elementId}
      onClickCapture={select}
      {...KEEP_FROM_CANVAS}
    >
      <ElementErrorRenderer {...props} isSelected={isSelected} />
    </div>
  );
}

export const ElementErrorRendererSwitch = (props: Props) =>
  props.isPresentational ? <ElementErrorRenderer {...props} /> : <ElementContainerErrorRenderer {...props} />;
