import { partition } from 'es-toolkit';
import { ToolbarItemsList } from '#client/workspace/toolbar/components/ToolbarItemsList.tsx';
import { ARRANGEMENT_TOOLS } from '#client/workspace/toolbar/config/toolDefinitions/toolbarArrangementToolConfig.ts';
import {
  type ToolbarItem,
  type ToolbarList,
  ToolbarListType,
  type ToolListProps,
} from '#client/workspace/toolbar/toolbarTypes.ts';
import { canWrite } from '#common/permissions/permissionUtil.ts';
import { getToolbarLevel } from '../mobileToolLists.ts';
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

const isElementMenu = ({ id }: ToolbarItem) => id === ARRANGEMENT_TOOLS.MOBILE_CONTEXT_MENU.id;

/** Tools that scroll sideways, and those that stay at the end, such as the menu, which must not be searched for. */
function MobileToolbarItemsList({ toolList, listProps, setDefaultToolbarType }: MobileToolbarToolListProps) {
  const [menu, tools] = partition(toolList.items, isElementMenu);

  return (
    <div className={`MobileToolbarItemsList toolbar-level-${getToolbarLevel(toolList.type)}`}>
      <div className="scrollable-tool-list-container scrollable-tool-list">
        <ToolbarItemsList {...listProps} items={tools} getComponent={getMobileComponent} />
      </div>
      <div className="utility-item">
        <ToolbarItemsList {...listProps} items={menu} getComponent={getMobileComponent} />
        {toolList.type === ToolbarListType.CREATE_ELEMENT ? (
          canWrite(listProps.permissions) && <MobileImageTool currentBoardId={listProps.currentBoardId} />
        ) : (
          <MobileToolbarDoneButton
            className={toolList.type === ToolbarListType.SELECTED ? 'align-with-title-tools' : undefined}
            onClick={() => setDefaultToolbarType()}
          />
        )}
      </div>
    </div>
  );
}

export function MobileToolbarToolList(props: MobileToolbarToolListProps) {
  const { toolList, listProps, setDefaultToolbarType } = props;

  switch (toolList.type) {
    case ToolbarListType.MOBILE_TABS:
      return <MobileTabsToolList {...listProps} setDefaultToolbarType={setDefaultToolbarType} />;
    case ToolbarListType.MOBILE_GUEST:
      return <MobileGuestToolList setDefaultToolbarType={setDefaultToolbarType} />;
    case ToolbarListType.MOBILE_UTILS:
      return <MobileUtilsToolList currentBoardId={listProps.currentBoardId} />;
    case ToolbarListType.MOBILE_GUEST_UTILS:
      return <MobileGuestUtilsToolList currentBoardId={listProps.currentBoardId} />;
    default:
      return <MobileToolbarItemsList {...props} />;
  }
}
