import { useRef } from 'react';
import { validateElementTypeEditPermission } from '#common/elements/utils/elementTypePermissionsUtils.ts';
import type { PermissionValue } from '#common/permissions/permissionUtil.ts';
import { DefaultErrorRenderer } from '../../components/error/DefaultErrorRenderer.tsx';
import { GrammarlyErrorRenderer } from '../../components/error/GrammarlyErrorRenderer.tsx';
import { useAppSelector } from '../../store/storeHooks.ts';
import { stopEventPropagation } from '../../utils/dom/domUtil.ts';
import { markEventAsHandled } from '../../utils/react/handledEvents.ts';
import { useElementDragSource } from '../dnd/useElementDragSource.ts';
import { getElementByIdSelector } from '../selectors/elementSelector.ts';
import { isGrammarlyError } from './grammarlyUtils.ts';
import './ElementErrorRenderer.scss';

export type FailedElement = { elementId: string; permissions?: PermissionValue; isPresentational?: boolean };

type Props = FailedElement & { error?: unknown };

const getErrorDetails = ({ elementId, error }: Props) =>
  `Element ID: ${elementId}\nError: ${String(error)}\nStack: ${error instanceof Error ? error.stack : undefined}`;

const ElementErrorRenderer = (props: Props) =>
  isGrammarlyError(props.error) ? (
    <GrammarlyErrorRenderer<FailedElement> {...props} getErrorDetails={getErrorDetails} />
  ) : (
    <DefaultErrorRenderer<FailedElement>
      {...props}
      className="ElementErrorRenderer"
      heading="Something went wrong within this card"
      getErrorDetails={getErrorDetails}
    />
  );

const KEEP_FROM_CANVAS = { onMouseDown: markEventAsHandled, onDoubleClick: stopEventPropagation };

/** Can still be dragged, so that a broken element can be moved aside or to the trash. */
function ElementContainerErrorRenderer(props: Props) {
  const { elementId, permissions } = props;
  const nodeRef = useRef<HTMLDivElement>(null);
  const canDrag = useAppSelector((state) =>
    validateElementTypeEditPermission(permissions, getElementByIdSelector(state, { elementId })),
  );
  useElementDragSource({ elementId, nodeRef, canDrag });

  return (
    <div
      ref={nodeRef}
      className="Element ElementContainerErrorRenderer"
      data-element-id={elementId}
      {...KEEP_FROM_CANVAS}
    >
      <ElementErrorRenderer {...props} />
    </div>
  );
}

export const ElementErrorRendererSwitch = (props: Props) =>
  props.isPresentational ? <ElementErrorRenderer {...props} /> : <ElementContainerErrorRenderer {...props} />;
