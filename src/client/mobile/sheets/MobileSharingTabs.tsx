import { Tab } from '../../components/tabs/Tab.tsx';
import { Tabs } from '../../components/tabs/Tabs.tsx';
import { useAppSelector } from '../../store/storeHooks.ts';
import { EmailVerificationRequiredSheet } from '../../user/account/emailVerification/EmailVerificationRequiredSheet.tsx';
import { canManageCurrentBoard } from '../../workspace/header/currentBoardHeader/sharing/boardSharingSelector.ts';
import { BoardEditorAddSection } from '../../workspace/header/currentBoardHeader/sharing/editors/BoardEditorAddSection.tsx';
import { BoardEditorsSection } from '../../workspace/header/currentBoardHeader/sharing/editors/BoardEditorsSection.tsx';
import { PublishBoardSection } from '../../workspace/header/currentBoardHeader/sharing/publish/PublishBoardSection.tsx';
import './MobileSharingTabs.scss';

const ADD_EDITORS = 'ADD_EDITORS';
const READ_ONLY_LINK = 'READ_ONLY_LINK';

const getTabs = (canManage: boolean) => [
  <Tab key={ADD_EDITORS} tabId={ADD_EDITORS}>
    {canManage ? 'Add editors' : 'Invite people'}
  </Tab>,
  <Tab key={READ_ONLY_LINK} tabId={READ_ONLY_LINK}>
    {canManage ? 'Share read-only link' : 'Copy link'}
  </Tab>,
];

export const MobileSharingTabs = ({ boardId }: { boardId: string }) => (
  <Tabs
    className="MobileSharingTabs"
    tabs={getTabs(useAppSelector(canManageCurrentBoard))}
    initialActiveTab={ADD_EDITORS}
  >
    {(activeTab) =>
      activeTab === ADD_EDITORS ? (
        <>
          <BoardEditorAddSection boardId={boardId} />
          <BoardEditorsSection boardId={boardId} />
          <EmailVerificationRequiredSheet />
        </>
      ) : (
        <PublishBoardSection boardId={boardId} />
      )
    }
  </Tabs>
);
