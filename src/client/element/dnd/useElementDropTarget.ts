import { type RefObject, useEffect } from 'react';
import { useDrop } from 'react-dnd';
import { type DropHoverType, ELEMENT_DND_TYPE } from '#common/elements/elementConstants.ts';
import { useUpdatedRef } from '../../utils/react/useUpdatedRef.ts';
import type { DragItem, DropFn, DropMonitor, ElementDropResult } from './dndTypes.ts';

/** Made once, outside the view; whatever changes comes in through the props. */
export type DropTargetConfig<Props> = {
  drop: DropFn<Props>;
  /** Drag types that are taken besides elements. */
  acceptDropTypes?: string[];
  canDrop?: (props: Props, monitor: DropMonitor) => boolean;
  hover?: (props: Props, monitor: DropMonitor, node: HTMLElement) => void;
  /** Tells the drag preview what it is over. */
  hoverType?: DropHoverType;
  /** When the view counts as hovered. It is drawn again whenever the answer changes. */
  isHovered?: (monitor: DropMonitor, props: Props) => boolean;
};

const isHoveredItself = (monitor: DropMonitor) => monitor.isOver({ shallow: true }) && monitor.canDrop();

export function setHoveredType(monitor: DropMonitor, hoverType?: DropHoverType) {
  const { hoveredTypesRegistry } = monitor.getItem();
  const targetId = monitor.getHandlerId();
  if (hoveredTypesRegistry && targetId) hoveredTypesRegistry[targetId] = hoverType;
}

/** Makes the node a drop target. It must exist for as long as the calling view is mounted. */
export function useElementDropTarget<Props>(
  config: DropTargetConfig<Props>,
  props: Props,
  nodeRef: RefObject<HTMLElement | null>,
) {
  const propsRef = useUpdatedRef(props);

  const [collected, connect] = useDrop<DragItem, ElementDropResult, { isHovered: boolean }>(() => {
    const { drop, acceptDropTypes = [], canDrop, hover, hoverType, isHovered = isHoveredItself } = config;
    return {
      accept: [ELEMENT_DND_TYPE, ...acceptDropTypes],
      canDrop: (_item, monitor) => canDrop?.(propsRef.current, monitor) ?? true,
      drop: (_item, monitor) => (nodeRef.current ? drop(propsRef.current, monitor, nodeRef.current) : undefined),
      hover: (_item, monitor) => {
        setHoveredType(monitor, hoverType);
        if (nodeRef.current) hover?.(propsRef.current, monitor, nodeRef.current);
      },
      collect: (monitor) => ({ isHovered: isHovered(monitor, propsRef.current) }),
    };
  }, [config]);

  useEffect(() => {
    connect(nodeRef.current);
    return () => void connect(null);
  }, [connect, nodeRef]);

  return collected;
}
