import { type ReactNode, useEffect, useRef } from 'react';
import { type DragSourceOptions, useDrag } from 'react-dnd';
import { getEmptyImage } from 'react-dnd-html5-backend';
import { ELEMENT_DND_TYPE } from '#common/elements/elementConstants.ts';
import { useAppDispatch } from '../../store/storeHooks.ts';
import { classNames } from '../../utils/classNames.ts';
import type { TouchSourceOptions } from '../../utils/dnd/touch/touchDragging.ts';
import { useUpdatedRef } from '../../utils/react/useUpdatedRef.ts';
import { beginCreationDrag, type CreationProps, dropNewElement } from './creationDragActions.ts';
import type { ElementDragItem, ElementDropResult } from './dndTypes.ts';
import { finishDrag } from './dragLifecycleActions.ts';
import './DraggableElementCreationTool.scss';

export type DraggableElementCreationToolProps = CreationProps & {
  /** Called after every drag, whether or not it created something. */
  onDragEnd?: () => void;
  touchOptions?: TouchSourceOptions;
  className?: string;
  children?: ReactNode;
};

/** Carries an element that does not exist yet, and creates it where it is dropped. */
export function DraggableElementCreationTool(props: DraggableElementCreationToolProps) {
  const dispatch = useAppDispatch();
  const nodeRef = useRef<HTMLDivElement>(null);
  const propsRef = useUpdatedRef(props);

  const [{ isDragging }, connectSource, connectPreview] = useDrag<
    ElementDragItem,
    ElementDropResult,
    { isDragging: boolean }
  >(
    () => ({
      type: ELEMENT_DND_TYPE,
      item: (monitor) => dispatch(beginCreationDrag(propsRef.current, monitor)),
      end: (item, monitor) => {
        dispatch(
          finishDrag(monitor.getDropResult(), (result) => dispatch(dropNewElement(propsRef.current, item, result))),
        );
        propsRef.current.onDragEnd?.();
        // The press has left the focus there, and the Space that moves the canvas would create another element.
        nodeRef.current?.querySelector<HTMLElement>(':focus')?.blur();
      },
      collect: (monitor) => ({ isDragging: monitor.isDragging() }),
    }),
    [dispatch],
  );

  useEffect(() => {
    connectSource(nodeRef, props.touchOptions as DragSourceOptions);
    connectPreview(getEmptyImage());
  }, [connectSource, connectPreview, props.touchOptions]);

  return (
    <div
      ref={nodeRef}
      className={classNames('DraggableElementCreationTool', props.className, { dragging: isDragging })}
    >
      {props.children}
    </div>
  );
}
