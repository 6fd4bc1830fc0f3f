import { canWrite } from '#common/permissions/permissionUtil.ts';
import { ToolbarItemsList } from '../../../workspace/toolbar/components/ToolbarItemsList.tsx';
import { type ToolbarList, ToolbarListType, type ToolListProps } from '../../../workspace/toolbar/toolbarTypes.ts';
import { MobileImageTool } from '../tools/MobileImageTool.tsx';
import { getMobileComponent } from '../tools/mobileToolViews.tsx';
import { MobileGuestToolList, MobileTabsToolList } from './MobileTabsToolList.tsx';
import { MobileToolbarDoneButton } from './MobileToolbarDoneButton.tsx';
import { MobileGuestUtilsToolList, MobileUtilsToolList } from './MobileUtilsToolList.tsx';
import './MobileToolbarToolList.scss';

type MobileToolbarToolListProps = {
  toolList: ToolbarList;
  listProps: ToolListProps;
  /** Asks for another list; without a type, for the default one. */
  setDefaultToolbarType: (type?: ToolbarListType) => void;
};

/** Tools that scroll sideways, and one that stays at the end. */
const MobileToolbarItemsList = ({ toolList, listProps, setDefaultToolbarType }: MobileToolbarToolListProps) => (
  <div className="MobileToolbarItemsList">
    <div className="scrollable-tool-list">
      <ToolbarItemsList {...listProps} items={toolList.items} getComponent={getMobileComponent} />
    </div>
    <div className="utility-item">
      {toolList.type === ToolbarListType.CREATE_ELEMENT ? (
        canWrite(listProps.permissions) && <MobileImageTool currentBoardId={listProps.currentBoardId} />
      ) : (
        <MobileToolbarDoneButton onClick={() => setDefaultToolbarType()} />
      )}
    </div>
  </div>
);

export function MobileToolbarToolList(props: MobileToolbarToolListProps) {
  const { toolList, listProps, setDefaultToolbarType } = props;

  switch (toolList.type) {
    case ToolbarListType.MOBILE_TABS:
      return <MobileTabsToolList {...listProps} setDefaultToolbarType={setDefaultToolbarType} />;
    case ToolbarListType.MOBILE_GUEST:
      return <MobileGuestToolList setDefaultToolbarType={setDefaultToolbarType} />;
    case ToolbarListType.MOBILE_UTILS:
      return <MobileUtilsToolList />;
    case ToolbarListType.MOBILE_GUEST_UTILS:
      return <MobileGuestUtilsToolList currentBoardId={listProps.currentBoardId} />;
    default:
      return <MobileToolbarItemsList {...props} />;
  }
}
