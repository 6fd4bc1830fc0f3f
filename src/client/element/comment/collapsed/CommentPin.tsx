import type { CSSProperties, ReactNode } from 'react';
import { IconLight } from '#client/components/icons/Icon.tsx';
import { useAppSelector } from '#client/store/storeHooks.ts';
import { getDomElementId } from '#client/utils/dom/domUtil.ts';
import { getIsEditingDisabled, getIsHideCommentsEnabled } from '#client/workspace/presentation/presentationSelector.ts';
import { getColor } from '#common/elements/utils/elementPropertyUtils.ts';
import { getColorCssValue, getCssPropertyForTextOnColor } from '../../utils/elementColorStyleUtils.ts';
import { elementClassNames } from '../../utils/elementUtil.ts';
import type { ThreadViewProps } from '../commentViewTypes.ts';
import { getThreadComments } from '../store/commentsSelector.ts';
import './CommentPin.scss';

const MAX_SHOWN_COUNT = 99;

/** The pin's tip stands on the thread's place. The children lie over it. */
export function CommentPin(props: ThreadViewProps & { children?: ReactNode }) {
  const { elementId, element, elementEvents } = props;
  const count = useAppSelector((state) => getThreadComments(state, { threadId: elementId }).length);
  const hideComments = useAppSelector(getIsHideCommentsEnabled);
  const hideReplies = useAppSelector(getIsEditingDisabled);
  const color = getColor(element);
  const background = getColorCssValue(color);
  const colors = background && {
    '--comment-thread-background-color': background,
    '--comment-thread-text-color': getCssPropertyForTextOnColor(color),
  };

  return (
    <div
      id={elementEvents && getDomElementId(elementId)}
      className={elementClassNames('CommentThreadCollapsedContainer CommentThreadCollapsed', props, {
        'color-target': props.isSelected,
        'hide-comments': hideComments,
        'hide-replies': hideReplies,
      })}
      style={(colors || undefined) as CSSProperties}
      {...elementEvents}
    >
      {props.isRemotelySelected && <div className="CommentThreadCollapsedRemoteActivityIndicator pulse" />}
      <IconLight name="comment-pin" />
      <span className="comments-count comments-count-wrapper color-contrast-target">
        {count > 0 && Math.min(count, MAX_SHOWN_COUNT)}
      </span>
      {props.children}
    </div>
  );
}
