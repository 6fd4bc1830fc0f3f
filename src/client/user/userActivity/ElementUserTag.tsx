import type { KeyboardEvent, MouseEvent } from 'react';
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

/** For somebody who tries to work on a held element: its tag shows all that it has to say, and takes the keys. */
export const showHolder = (element: Element | null | undefined) =>
  element?.querySelector<HTMLElement>(':scope > .ElementUserTag > .holder')?.focus();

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
    dispatch(takeOverElement(elementId));
  }

  return (
    <ElementTag className={classNames('ElementUserTag', { inside: isInList })} forceLeave={forceLeave}>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: it only keeps keys from the board */}
      <span className="holder" tabIndex={-1} onKeyDown={keepTyping}>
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
