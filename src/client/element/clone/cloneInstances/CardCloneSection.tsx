import { useState } from 'react';
import { TransitionGroup } from '#client/components/animations/TransitionGroup.tsx';
import { Icon } from '#client/components/icons/Icon.tsx';
import { PopupTrigger } from '#client/components/popupPanel/PopupTrigger.tsx';
import { classNames } from '#client/utils/classNames.ts';
import { useBooleanRatchet } from '#client/utils/react/useBooleanRatchet.ts';
import type { ElementViewProps } from '../../elementViewTypes.ts';
import { ElementTip } from '../../feature/ElementTip.tsx';
import { hasOtherInstances } from '../cloneSelector.ts';
import { CardCloneInstancesPopup } from './CardCloneInstancesPopup.tsx';
import './CardCloneSection.scss';

type TipProps = { elementId: string; isPopupOpen: boolean; onToggle: (isOpen: boolean) => void; className?: string };

function CloneTip({ elementId, isPopupOpen, onToggle, className }: TipProps) {
  const popupId = `card-clone-popup-${elementId}`;
  return (
    <ElementTip className={classNames('CardCloneSection', className)} icon={<Icon name="clone" />}>
      <div className="text">
        <span>There are&nbsp;</span>
        <PopupTrigger popupId={popupId} onToggle={onToggle}>
          {() => 'other copies'}
        </PopupTrigger>
        <span>&nbsp;of this card</span>
      </div>
      {isPopupOpen && <CardCloneInstancesPopup popupId={popupId} elementId={elementId} />}
    </ElementTip>
  );
}

/** The tip is kept for longer than it takes to go: one that is wanted again by then is still the same. */
const TRANSITION_TIMEOUT = 3000;

/** Says under a note that its text is shared. An open popup keeps it there when the last copy goes. */
export function CardCloneSection({ elementId, element }: ElementViewProps) {
  const [isPopupOpen, setIsPopupOpen] = useState(false);
  const isShown = hasOtherInstances(element) || isPopupOpen;
  const [isThereFromStart] = useState(isShown);
  if (!useBooleanRatchet(isShown)) return null;

  return (
    <TransitionGroup name="slide" timeout={TRANSITION_TIMEOUT} appear={!isThereFromStart}>
      {isShown && <CloneTip key="tip" {...{ elementId, isPopupOpen }} onToggle={(isOpen) => setIsPopupOpen(isOpen)} />}
    </TransitionGroup>
  );
}
