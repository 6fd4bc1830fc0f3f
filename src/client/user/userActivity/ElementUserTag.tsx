import type { FocusEvent, KeyboardEvent, MouseEvent } from 'react';
import { clamp } from '#common/maths/clamp.ts';
import { AVATAR_SIZES } from '#common/users/userConstants.ts';
import { ElementTag } from '../../components/elements/ElementTag.tsx';
import { UserAvatar } from '../../components/userAvatar/UserAvatar.tsx';
import { takeOverElement } from '../../remoteActivity/remoteActivityActions.ts';
import { useAppDispatch, useAppSelector } from '../../store/storeHooks.ts';
import { classNames } from '../../utils/classNames.ts';
import { stopEventPropagation } from '../../utils/dom/domUtil.ts';
import { markEventAsHandled } from '../../utils/react/handledEvents.ts';
import { getCurrentUserId } from '../currentUserSelector.ts';
import { getUserFromUserIdSelector } from '../usersSelector.ts';
import { getFirstName } from '../userUtil.ts';
import './ElementUserTag.scss';

type ElementUserTagProps = {
  elementId: string;
  userId: string;
  canTakeOver: boolean;
  isInList: boolean;
  hasPicture?: boolean;
  /** The tag is on its way out. */
  forceLeave?: boolean;
};

/**
 * For somebody who tries to work on a held element: its tag shows all that it has to say, and takes the keys. A tag that is out
 * of view comes to the edge of that: if the board scrolled to it, what was pressed would be gone.
 */
export function showHolder(element: Element | null | undefined) {
  const tag = element?.querySelector<HTMLElement>(':scope > .ElementUserTag');
  tag?.querySelector<HTMLElement>('.holder')?.focus({ preventScroll: true });
  const view = tag?.closest('[data-scrollable]')?.getBoundingClientRect();
  if (!tag || !view) return;

  // A tag that still grows as it comes has no measures yet.
  for (const arrival of tag.getAnimations()) arrival.finish();
  tag.style.translate = '';
  const { left, top, width, height } = tag.getBoundingClientRect();
  const x = clamp(view.left, view.right - width, left) - left;
  const y = clamp(view.top, view.bottom - height, top) - top;
  // Parts of its own size, which grows and shrinks with the board's zoom.
  tag.style.translate = `${(100 * x) / width}% ${(100 * y) / height}%`;
}

/** Puts the tag back to its element, unless the focus only goes on to its button. */
function leaveEdge({ currentTarget, relatedTarget }: FocusEvent<HTMLElement>) {
  const tag = currentTarget.closest<HTMLElement>('.ElementUserTag');
  if (tag && !currentTarget.contains(relatedTarget)) tag.style.translate = '';
}

const SCROLLING_KEY = /^( |Arrow.+|Page.+|Home|End)$/;

/** Keeps keys from the board: a sentence that was meant for the held text would act on it, and its blanks scroll it. */
export function keepTyping(event: KeyboardEvent<HTMLElement>) {
  if (event.key === 'Escape') event.currentTarget.blur();
  else if (!event.ctrlKey && !event.metaKey) event.stopPropagation();
  if (event.target === event.currentTarget && SCROLLING_KEY.test(event.key)) event.preventDefault();
}

/** Names the person who has an element selected. A click on it takes the element over. */
export function ElementUserTag(props: ElementUserTagProps) {
  const { elementId, userId, canTakeOver, isInList, hasPicture, forceLeave } = props;
  const dispatch = useAppDispatch();
  const isOwn = useAppSelector((state) => getCurrentUserId(state) === userId);
  const user = useAppSelector((state) => getUserFromUserIdSelector(state, { userId }));
  const name = isOwn ? 'Another window' : getFirstName(user, 'Someone');
  const label = (
    <>
      {hasPicture && <UserAvatar user={user} size={AVATAR_SIZES.SMALL} />}
      {name}
    </>
  );

  function handleClick(event: MouseEvent) {
    event.stopPropagation();
    // The first press of a double click on the element can bring the tag under the pointer.
    if (event.detail < 2) dispatch(takeOverElement(elementId));
  }

  return (
    <ElementTag className={classNames('ElementUserTag', { inside: isInList })} forceLeave={forceLeave}>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: it only keeps keys from the board */}
      <span className="holder" tabIndex={-1} onKeyDown={keepTyping} onBlur={leaveEdge}>
        {canTakeOver ? (
          <button
            type="button"
            aria-label={`Take over from ${isOwn ? 'another window' : name}`}
            data-no-drag
            onMouseDown={markEventAsHandled}
            onClick={handleClick}
            onDoubleClick={stopEventPropagation}
          >
            {label}
            <span className="hint"> · Take over</span>
          </button>
        ) : (
          label
        )}
      </span>
    </ElementTag>
  );
}
