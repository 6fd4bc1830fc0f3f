import { useState } from 'react';
import { Icon } from '../../../components/icons/Icon.tsx';
import { PopupTrigger } from '../../../components/popupPanel/PopupTrigger.tsx';
import type { ElementViewProps } from '../../elementViewTypes.ts';
import { ElementTip } from '../../feature/ElementTip.tsx';
import { hasOtherInstances } from '../cloneSelector.ts';
import { CardCloneInstancesPopup } from './CardCloneInstancesPopup.tsx';
import './CardCloneSection.scss';

/** Says under a note that its text is shared. An open popup keeps it there when the last copy goes. */
export function CardCloneSection({ elementId, element }: ElementViewProps) {
  const [isPopupOpen, setIsPopupOpen] = useState(false);
  if (!hasOtherInstances(element) && !isPopupOpen) return null;

  const popupId = `card-clone-popup-${elementId}`;
  return (
    <ElementTip className="CardCloneSection" icon={<Icon name="clone" />}>
      <div className="text">
        <span>There are&nbsp;</span>
        <PopupTrigger popupId={popupId} onToggle={(isOpen) => setIsPopupOpen(isOpen)}>
          {() => 'other copies'}
        </PopupTrigger>
        <span>&nbsp;of this card</span>
      </div>
      {isPopupOpen && <CardCloneInstancesPopup popupId={popupId} elementId={elementId} />}
    </ElementTip>
  );
}
