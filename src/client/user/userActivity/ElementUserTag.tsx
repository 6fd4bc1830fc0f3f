import type { MouseEvent } from 'react';
import { ElementTag } from '../../components/elements/ElementTag.tsx';
import { takeOverElement } from '../../remoteActivity/remoteActivityActions.ts';
import { useAppDispatch, useAppSelector } from '../../store/storeHooks.ts';
import { classNames } from '../../utils/classNames.ts';
import { stopEventPropagation } from '../../utils/dom/domUtil.ts';
import { markEventAsHandled } from '../../utils/react/handledEvents.ts';
import { getUserFromUserIdSelector } from '../usersSelector.ts';
import { getFirstName } from '../userUtil.ts';
import './ElementUserTag.scss';

type ElementUserTagProps = { elementId: string; userId: string; canTakeOver: boolean; isInList: boolean };

/** Names the person who has an element selected. A click on it takes the element over. */
export function ElementUserTag({ elementId, userId, canTakeOver, isInList }: ElementUserTagProps) {
  const dispatch = useAppDispatch();
  const name = useAppSelector((state) => getFirstName(getUserFromUserIdSelector(state, { userId }), 'Someone'));

  function handleClick(event: MouseEvent) {
    event.stopPropagation();
    dispatch(takeOverElement(elementId));
  }

  return (
    <ElementTag className={classNames('ElementUserTag', { inside: isInList })}>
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
    </ElementTag>
  );
}
