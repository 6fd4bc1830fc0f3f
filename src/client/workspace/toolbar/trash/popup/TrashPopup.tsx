import { useRef } from 'react';
import { getPopupIdTriggerClass, PopupId } from '#client/components/popupPanel/popupConstants.ts';
import { Tab } from '#client/components/tabs/Tab.tsx';
import { Tabs } from '#client/components/tabs/Tabs.tsx';
import { useElementDropTarget } from '#client/element/dnd/useElementDropTarget.ts';
import { useAppSelector, useAppStore } from '#client/store/storeHooks.ts';
import { classNames } from '#client/utils/classNames.ts';
import { getHasConnectedUsers } from '#client/utils/collaboration/remoteUsersSelector.ts';
import { ToolbarPopup } from '../../components/toolbarPopup/ToolbarPopup.tsx';
import { TRASH_TABS } from '../trashConstants.ts';
import { trashDropTarget } from '../trashDropTarget.ts';
import { TrashEmptyFooter } from './TrashEmptyFooter.tsx';
import { TrashTabContent } from './TrashTabContent.tsx';
import './TrashPopup.scss';

type TrashPopupProps = { currentBoardId: string };

const TABS = [
  <Tab key={TRASH_TABS.PERSONAL} tabId={TRASH_TABS.PERSONAL}>
    Deleted by me
  </Tab>,
  <Tab key={TRASH_TABS.OTHERS} tabId={TRASH_TABS.OTHERS}>
    Deleted by others
  </Tab>,
];

export function TrashPopupContent({ currentBoardId }: TrashPopupProps) {
  const nodeRef = useRef<HTMLDivElement>(null);
  const { getState } = useAppStore();
  const { isHovered } = useElementDropTarget(trashDropTarget, { currentBoardId, getState }, nodeRef);
  const hasConnectedUsers = useAppSelector(getHasConnectedUsers);

  return (
    <section ref={nodeRef} aria-label="Trash" className={classNames('trash-drop-area', { hover: isHovered })}>
      <Tabs
        className="TrashPopupContent"
        tabs={hasConnectedUsers ? TABS : undefined}
        initialActiveTab={TRASH_TABS.PERSONAL}
        footer={(activeTab) => activeTab === TRASH_TABS.PERSONAL && <TrashEmptyFooter />}
      >
        {(activeTab) => (
          <TrashTabContent
            key={activeTab}
            tab={activeTab === TRASH_TABS.OTHERS ? activeTab : TRASH_TABS.PERSONAL}
            currentBoardId={currentBoardId}
          />
        )}
      </Tabs>
    </section>
  );
}

export const TrashPopup = (props: TrashPopupProps) => (
  <ToolbarPopup
    popupId={PopupId.TRASH}
    className="TrashPopup no-padding"
    buttonSelector={`.${getPopupIdTriggerClass(PopupId.TRASH)}`}
    distance={12}
    closeOnMouseUp
  >
    <TrashPopupContent {...props} />
  </ToolbarPopup>
);
