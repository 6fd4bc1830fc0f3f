import type { ReactNode } from 'react';
import { Button } from '#client/components/buttons/Button.tsx';
import { Icon } from '#client/components/icons/Icon.tsx';
import { getPopupIdTriggerClass } from '#client/components/popupPanel/popupConstants.ts';
import { useAppDispatch } from '#client/store/storeHooks.ts';
import { classNames } from '#client/utils/classNames.ts';
import { stopEventPropagation } from '#client/utils/dom/domUtil.ts';
import { keepActivationKeys } from '#client/utils/react/controlEvents.ts';
import type { ImQVElement } from '#common/elements/elementModel.ts';
import { TaskPillPopup } from './TaskPillPopup.tsx';
import { closePillPopup, getPillPopupId, openPillPopup, type PillKind, removePill } from './taskPillActions.ts';

export type PillProps = { elementId: string; element: ImQVElement; isEditable: boolean; isOpen: boolean };

type TaskPillProps = PillProps & {
  kind: PillKind;
  className: string;
  populated: boolean;
  removeLabel: string;
  /** The popup, drawn only while the pill is open. */
  popup: ReactNode;
  children: ReactNode;
};

// These events also come up from the popup, and are not meant for the to-do or its list.
const OWN_EVENTS = {
  onMouseDown: stopEventPropagation,
  onClick: stopEventPropagation,
  onDoubleClick: stopEventPropagation,
  onKeyDown: keepActivationKeys,
};

export function TaskPill(props: TaskPillProps) {
  const { kind, elementId, isEditable, isOpen, populated, children } = props;
  const dispatch = useAppDispatch();
  const className = classNames('TaskPill task-pill-container', props.className, { populated, active: isOpen });

  if (!isEditable) {
    return (
      <div className={className}>
        <span className="pill-contents">{children}</span>
      </div>
    );
  }

  const popupId = getPillPopupId(kind, elementId);
  return (
    <div id={`${popupId}-target`} className={className} data-no-drag {...OWN_EVENTS}>
      <Button
        className={classNames('pill-contents', getPopupIdTriggerClass(popupId))}
        aria-expanded={isOpen}
        onClick={() => dispatch((isOpen ? closePillPopup : openPillPopup)(kind, elementId))}
      >
        {children}
      </Button>
      <Button
        className="pill-remove"
        aria-label={props.removeLabel}
        onClick={() => dispatch(removePill(kind, elementId))}
      >
        <Icon name="close-x-small" />
      </Button>
      {isOpen && (
        <TaskPillPopup kind={kind} elementId={elementId}>
          {props.popup}
        </TaskPillPopup>
      )}
    </div>
  );
}
