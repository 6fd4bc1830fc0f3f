import { displayCommentAsCollapsed } from '#common/comments/commentDisplayUtils.ts';
import { useAppSelector } from '../../store/storeHooks.ts';
import { getDraggedIds } from '../../utils/dnd/draggingSelector.ts';
import type { ElementContainerProps, ElementViewProps } from '../elementViewTypes.ts';
import { CommentThread } from './CommentThread.tsx';
import { CommentThreadDragPreview } from './CommentThreadDragPreview.tsx';
import { CommentPin } from './collapsed/CommentPin.tsx';
import { CommentThreadCollapsed } from './collapsed/CommentThreadCollapsed.tsx';

const isPin = ({ element, inList, inTrash }: ElementViewProps) =>
  displayCommentAsCollapsed(element) && !inList && !inTrash;

export function CommentThreadContainer(props: ElementContainerProps) {
  const isDragged = useAppSelector((state) => getDraggedIds(state).includes(props.elementId));
  const View = isPin(props) ? CommentThreadCollapsed : CommentThread;
  return <View {...props} className={isDragged ? 'dragged' : undefined} />;
}

export function CommentThreadPresentational(props: ElementViewProps) {
  if (props.isDragPreview) return <CommentThreadDragPreview {...props} />;
  return isPin(props) ? <CommentPin {...props} /> : <CommentThread {...props} />;
}
