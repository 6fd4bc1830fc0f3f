import { type RefObject, useEffect } from 'react';
import { useDrop } from 'react-dnd';
import { NativeTypes } from 'react-dnd-html5-backend';
import { type DropHoverType, ELEMENT_DND_TYPE } from '#common/elements/elementConstants.ts';
import type { ElementLocation } from '#common/elements/elementModel.ts';
import { saveWritingApart } from '../../components/documentEditor/store/activeEditorActions.ts';
import { pasteOrTell } from '../../components/error/pasteOrTell.ts';
import { useAppDispatch } from '../../store/storeHooks.ts';
import type { AppThunk } from '../../store/storeTypes.ts';
import { isPageItself } from '../../utils/keyboard/keyBindings.ts';
import { useUpdatedRef } from '../../utils/react/useUpdatedRef.ts';
import { loadForStep } from '../../utils/undoRedo/comingSteps.ts';
import { addFiles } from '../attachments/addFiles.ts';
import { selectOnceAdded } from '../attachments/selectOnceAdded.ts';
import { isCurrentlyEditing } from '../editing/currentlyEditingSelector.ts';
import { deselectAllElements } from '../selection/selectionActions.ts';
import type { DragItem, DropFn, DropMonitor, ElementDropResult } from './dndTypes.ts';
import { isOutOfSight } from './elementDropActions.ts';

/** A config is made once, outside the view; whatever changes comes in through the props. */
export type DropTargetConfig<Props> = {
  drop: DropFn<Props>;
  /** The drag types that are taken besides elements. */
  acceptDropTypes?: string[];
  /** Whether files, texts and addresses from outside become elements at the location that `drop` answers. */
  takesFiles?: boolean;
  canDrop?: (props: Props, monitor: DropMonitor) => boolean;
  hover?: (props: Props, monitor: DropMonitor, node: HTMLElement) => void;
  /** What the drag preview is told that it is over. */
  hoverType?: DropHoverType;
  /** When the view counts as hovered. It is drawn again whenever the answer changes. */
  isHovered?: (monitor: DropMonitor, props: Props) => boolean;
  /** Whether the view is drawn again when a drag begins or ends that it would take. */
  showsCanDrop?: boolean;
};

const TEXT_TYPES: string[] = [NativeTypes.HTML, NativeTypes.URL, NativeTypes.TEXT];

/** Whether words are being moved within a text. They make no new note. */
const isEditorTextDrag = (monitor: DropMonitor) =>
  TEXT_TYPES.includes(String(monitor.getItemType())) &&
  document.hasFocus() &&
  !isPageItself(document.activeElement) &&
  Boolean(document.activeElement?.matches(':read-write'));

const addText = (data: DataTransfer, location: ElementLocation) =>
  pasteOrTell(async (dispatch) => {
    // The data can be read only while the drop lasts.
    const texts = { text: data.getData('URL') || data.getData('text/plain'), html: data.getData('text/html') };
    await dispatch(
      (await loadForStep(() => import('../../workspace/clipboard/pasteActions.ts'))).pasteText(texts, location),
    );
  });

/** What was written is an undo step of its own. No press has ended the writing, which goes on as after a paste. */
const addFromOutside =
  (data: DataTransfer, location: ElementLocation, files?: File[]): AppThunk =>
  (dispatch, getState) => {
    dispatch(saveWritingApart());
    const isKept = isCurrentlyEditing(getState()) || isOutOfSight(getState(), location);
    if (!isKept) dispatch(deselectAllElements());
    if (files) void dispatch(addFiles({ files: [...files], location, onCreate: dispatch(selectOnceAdded()) }));
    else void dispatch(addText(data, location));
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
  const dispatch = useAppDispatch();

  const [collected, connect] = useDrop<DragItem, ElementDropResult, { isHovered: boolean; canDrop: boolean }>(() => {
    const { drop, acceptDropTypes = [], takesFiles, canDrop, hover, hoverType, isHovered = isHoveredItself } = config;
    return {
      accept: [ELEMENT_DND_TYPE, ...acceptDropTypes, ...(takesFiles ? [NativeTypes.FILE, ...TEXT_TYPES] : [])],
      canDrop: (_item, monitor) => !isEditorTextDrag(monitor) && (canDrop?.(propsRef.current, monitor) ?? true),
      drop: ({ files, dataTransfer }, monitor) => {
        const result = nodeRef.current ? drop(propsRef.current, monitor, nodeRef.current) : undefined;
        if (dataTransfer && result?.location) dispatch(addFromOutside(dataTransfer, result.location, files));
        return result;
      },
      hover: (_item, monitor) => {
        setHoveredType(monitor, hoverType);
        if (nodeRef.current) hover?.(propsRef.current, monitor, nodeRef.current);
      },
      collect: (monitor) => ({
        isHovered: isHovered(monitor, propsRef.current),
        canDrop: !!config.showsCanDrop && monitor.canDrop(),
      }),
    };
  }, [config, dispatch]);

  useEffect(() => {
    connect(nodeRef.current);
    return () => void connect(null);
  }, [connect, nodeRef]);

  return collected;
}
