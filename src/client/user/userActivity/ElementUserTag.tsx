import type { KeyboardEvent, MouseEvent } from 'react';
import { ElementTag } from '../../components/elements/ElementTag.tsx';
import { takeOverElement } from '../../remoteActivity/remoteActivityActions.ts';
import { useAppDispatch, useAppSelector } from '../../store/storeHooks.ts';
import { classNames } from '../../utils/classNames.ts';
import { stopEventPropagation } from '../../utils/dom/domUtil.ts';
import { markEventAsHandled } from '../../utils/react/handledEvents.ts';
import { getUserFromUserIdSelector } from '../usersSelector.ts';
import { getFirstName } from '../userUtil.ts';
import './ElementUserTag.scss';

type ElementUserTagProps = {
  elementId: string;
  userId: string;
  canTakeOver: boolean;
  isInList: boolean;
  /** It is on its way out. */
  forceLeave?: boolean;
};

/** For somebody who tries to work on a held element: its tag shows all that it has to say, and takes the keys. */
export const showHolder = (element: Element | null | undefined) =>
  element?.querySelector<HTMLElement>(':scope > .ElementUserTag > .holder')?.focus();

/** A sentence that was meant for the held text would act on the board. */
function keepTyping(event: KeyboardEvent) {
  if (!event.ctrlKey && !event.metaKey && event.key !== 'Escape') event.stopPropagation();
}

/** Names the person who has an element selected. A click on it takes the element over. */
export function ElementUserTag({ elementId, userId, canTakeOver, isInList, forceLeave }: ElementUserTagProps) {
  const dispatch = useAppDispatch();
  const name = useAppSelector((state) => getFirstName(getUserFromUserIdSelector(state, { userId }), 'Someone'));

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
            aria-label={`Take over from ${name}`}
            data-no-drag
            onMouseDown={markEventAsHandled}
            onClick={handleClick}
            onDoubleClick={stopEventPropagation}
          >
            {name}
            <span className="hint"> · Take over</span>
          </button>
        ) : (
          name
        )}
      </span>
    </ElementTag>
  );
}
