import { useState } from 'react';
import { Icon } from '../../components/icons/Icon.tsx';
import type { IconName } from '../../components/icons/iconSets.ts';
import { PopupId } from '../../components/popupPanel/popupConstants.ts';
import { getElementChildIdsSorted } from '../../element/selectors/elementChildrenSelector.ts';
import { inboxCanDrop } from '../../inbox/inboxCanDrop.ts';
import { useAppSelector } from '../../store/storeHooks.ts';
import { classNames } from '../../utils/classNames.ts';
import { AccountUtil } from '../header/workspaceToolsHeader/account/AccountUtil.tsx';
import { SearchUtil } from '../header/workspaceToolsHeader/boardSearch/SearchUtil.tsx';
import { HelpUtil } from '../header/workspaceToolsHeader/help/HelpUtil.tsx';
import { NotificationsUtil } from '../header/workspaceToolsHeader/notifications/NotificationsUtil.tsx';
import { QuickNotesUtil } from '../header/workspaceToolsHeader/quickNotes/QuickNotesUtil.tsx';
import { RootList } from '../rootList/RootList.tsx';
import { RootListUtil } from '../rootList/RootListUtil.tsx';
import { makeRootListDropTarget, type RootListDropTarget } from '../rootList/rootListDropTarget.ts';
import { SidebarTop } from './SidebarTop.tsx';
import {
  getCurrentUserArchiveRootId,
  getCurrentUserFavoriteBoardsRootId,
  getCurrentUserSharedRootId,
} from './sidebarSelector.ts';
import './Sidebar.scss';

type Entry = {
  className?: string;
  popupClassName?: string;
  label: string;
  icon: IconName;
  popupId: string;
  placeholder: string;
  dropTarget: RootListDropTarget;
  listCanDrop: typeof inboxCanDrop;
};

const ARCHIVE: Entry = {
  className: 'ArchiveUtil',
  popupClassName: 'ArchivePopup',
  label: 'Archive',
  icon: 'nav-archive',
  popupId: PopupId.ARCHIVE,
  placeholder: 'Drag things here to keep them out of the way',
  dropTarget: makeRootListDropTarget(() => true),
  listCanDrop: inboxCanDrop,
};

const SHARED: Entry = {
  label: 'Shared with you',
  icon: 'nav-shared',
  popupId: PopupId.SHARED_WITH_YOU,
  placeholder: 'Boards that others share with you will appear here',
  dropTarget: { ...ARCHIVE.dropTarget, canDrop: () => false },
  listCanDrop: () => false,
};

function SidebarEntry({ rootId, icon, placeholder, listCanDrop, ...entry }: Entry & { rootId: string }) {
  const [getChildIds] = useState(() => getElementChildIdsSorted());
  const childIds = useAppSelector((state) => getChildIds(state, { elementId: rootId }));

  return (
    <RootListUtil
      {...entry}
      className={classNames('SidebarEntry', entry.className)}
      rootId={rootId}
      count={childIds.length}
      buttonContent={
        <>
          <Icon name={icon} />
          <span className="label">{entry.label}</span>
          <span className="SidebarItemCount">{childIds.length || ''}</span>
        </>
      }
    >
      <RootList
        title={entry.label}
        rootId={rootId}
        childIds={childIds}
        canDrop={listCanDrop}
        placeholder={placeholder}
      />
    </RootListUtil>
  );
}

function SidebarBottom() {
  const archiveRootId = useAppSelector(getCurrentUserArchiveRootId);
  const sharedRootId = useAppSelector(getCurrentUserSharedRootId);

  return (
    <div className="SidebarBottom">
      <QuickNotesUtil showLabel />
      {archiveRootId && <SidebarEntry {...ARCHIVE} rootId={archiveRootId} />}
      {sharedRootId && <SidebarEntry {...SHARED} rootId={sharedRootId} />}
      <div className="tools-section">
        <SearchUtil />
        <AccountUtil />
        <HelpUtil />
        <NotificationsUtil />
      </div>
    </div>
  );
}

export function Sidebar() {
  const favouritesRootId = useAppSelector(getCurrentUserFavoriteBoardsRootId);

  return (
    <aside className="SidebarContainer Sidebar" aria-label="Sidebar">
      {favouritesRootId && <SidebarTop rootId={favouritesRootId} />}
      <SidebarBottom />
    </aside>
  );
}
