import type { ReactNode } from 'react';
import { classNames } from '../../utils/classNames.ts';
import { stopEventPropagation } from '../../utils/dom/domUtil.ts';
import { markEventAsHandled } from '../../utils/react/handledEvents.ts';
import './ElementTip.scss';

// What happens in a tip, or in a popup of it, is not meant for the list or canvas beneath.
const OWN_EVENTS = {
  onMouseDown: markEventAsHandled,
  onClick: stopEventPropagation,
  onDoubleClick: stopEventPropagation,
};

type ElementTipProps = { className?: string; icon?: ReactNode; children: ReactNode };

/** A line that hangs from the lower edge of an element. It takes the element's width and never adds to it. */
export const ElementTip = ({ className, icon, children }: ElementTipProps) => (
  <div
    className={classNames('ElementTip relative-container absolute-container', className)}
    data-no-drag
    {...OWN_EVENTS}
  >
    {icon && <div className="icon-container">{icon}</div>}
    {children}
  </div>
);
