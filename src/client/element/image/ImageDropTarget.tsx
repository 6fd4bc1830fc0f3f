import { type ReactNode, type RefObject, useEffect, useRef } from 'react';
import { NativeTypes } from 'react-dnd-html5-backend';
import { getElementId, getImage } from '#common/elements/utils/elementPropertyUtils.ts';
import { isImage } from '#common/elements/utils/elementTypeUtils.ts';
import { Icon } from '../../components/icons/Icon.tsx';
import { useAppSelector, useAppStore } from '../../store/storeHooks.ts';
import type { AppDispatch } from '../../store/storeTypes.ts';
import { classNames } from '../../utils/classNames.ts';
import { watchDragRest } from '../../utils/dnd/attachMode/useAttachModeHoverWatcher.ts';
import { endReplaceMode, startReplaceMode } from '../../utils/dnd/draggingActions.ts';
import { getIsReplaceModeHovered } from '../../utils/dnd/draggingSelector.ts';
import { getAttachment } from '../attachments/attachmentsSelector.ts';
import type { DropMonitor } from '../dnd/dndTypes.ts';
import { isFileDrag } from '../dnd/dropPredicates.ts';
import { type DropTargetConfig, useElementDropTarget } from '../dnd/useElementDropTarget.ts';
import type { ElementViewProps } from '../elementViewTypes.ts';
import { replaceImageByElement, replaceImageByFile } from './imageActions.ts';
import './ImageDropTarget.scss';

type Target = Pick<ElementViewProps, 'element' | 'elementId'>;
type TargetProps = Target & { isReplacing: boolean; hasUpload: (elementId: string) => boolean; dispatch: AppDispatch };
type ImageDropTargetProps = Target & {
  className?: string;
  isEditable?: boolean;
  replaceText?: string;
  children: ReactNode;
};

function canStartReplaceMode(monitor: DropMonitor, { element: target, elementId, hasUpload }: TargetProps) {
  if (isFileDrag(monitor)) return true;
  const { element, draggedElementIds } = monitor.getItem();
  const draggedId = getElementId(element) ?? '';
  if (draggedElementIds?.length !== 1 || draggedId === elementId || !isImage(element)) return false;
  // An image is replaced by the dropped one, upload and all. Anything else only gets its picture, which must be there.
  return !!getImage(element) || (isImage(target) && hasUpload(draggedId));
}

const defaultImageDropTargetConfig: DropTargetConfig<TargetProps> = {
  acceptDropTypes: [NativeTypes.FILE],
  isHovered: (monitor, props) => monitor.isOver() && canStartReplaceMode(monitor, props),
  canDrop: (props, monitor) => props.isReplacing && canStartReplaceMode(monitor, props),
  drop({ element, dispatch }, monitor) {
    const { files: [file] = [], element: dropped } = monitor.getItem();
    if (file) void dispatch(replaceImageByFile(element, file));
    else if (dropped) dispatch(replaceImageByElement(element, dropped));
    return {};
  },
};

/** Takes the drops on its parent, so that the picture is not drawn anew when the right to edit comes or goes. */
function ReplaceMode({ element, elementId, replaceText = 'Replace image', nodeRef }: ReplaceModeProps) {
  const { dispatch, getState } = useAppStore();
  const hasUpload = (id: string) => Boolean(getAttachment(getState(), id)?.data);
  const isReplacing = useAppSelector((state) => getIsReplaceModeHovered(state, { elementId }));
  const { isHovered } = useElementDropTarget(
    defaultImageDropTargetConfig,
    { element, elementId, isReplacing, hasUpload, dispatch },
    nodeRef,
  );

  useEffect(
    () => (isHovered ? watchDragRest(() => dispatch(startReplaceMode(elementId))) : undefined),
    [isHovered, elementId, dispatch],
  );
  useEffect(() => {
    if (isReplacing && !isHovered) dispatch(endReplaceMode());
  }, [isReplacing, isHovered, dispatch]);

  return (
    isReplacing && (
      <div className="ImageReplacementOverlay canDrop">
        <span className="overlay-icon">
          <Icon name="image-hover-replace" />
        </span>
        <span className="overlay-text">{replaceText}</span>
      </div>
    )
  );
}

type ReplaceModeProps = Omit<ImageDropTargetProps, 'className' | 'children'> & {
  nodeRef: RefObject<HTMLElement | null>;
};

/** A file or an image that rests on the picture replaces it. One that is dropped at once lands on the board. */
export function ImageDropTarget({ className, children, ...props }: ImageDropTargetProps) {
  const nodeRef = useRef<HTMLDivElement>(null);

  return (
    <div ref={nodeRef} className={classNames('ImageDropTarget', className)}>
      {children}
      {props.isEditable && <ReplaceMode {...props} nodeRef={nodeRef} />}
    </div>
  );
}
