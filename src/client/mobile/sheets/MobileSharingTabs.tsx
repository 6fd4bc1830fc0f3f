import { Tab } from '../../components/tabs/Tab.tsx';
import { Tabs } from '../../components/tabs/Tabs.tsx';
import { EmailVerificationRequiredSheet } from '../../user/account/emailVerification/EmailVerificationRequiredSheet.tsx';
import { BoardEditorAddSection } from '../../workspace/header/currentBoardHeader/sharing/editors/BoardEditorAddSection.tsx';
import { BoardEditorsSection } from '../../workspace/header/currentBoardHeader/sharing/editors/BoardEditorsSection.tsx';
import { PublishBoardSection } from '../../workspace/header/currentBoardHeader/sharing/publish/PublishBoardSection.tsx';
import './MobileSharingTabs.scss';

const ADD_EDITORS = 'ADD_EDITORS';
const READ_ONLY_LINK = 'READ_ONLY_LINK';

const tabs = [
  <Tab key={ADD_EDITORS} tabId={ADD_EDITORS}>
    Add editors
  </Tab>,
  <Tab key={READ_ONLY_LINK} tabId={READ_ONLY_LINK}>
    Share read-only link
  </Tab>,
];

export const MobileSharingTabs = ({ boardId }: { boardId: string }) => (
  <Tabs className="MobileSharingTabs" tabs={tabs} initialActiveTab={ADD_EDITORS}>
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
