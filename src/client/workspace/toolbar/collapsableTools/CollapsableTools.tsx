import { ToolbarPopupTool } from '../components/ToolbarPopupTool.tsx';
import { ToolbarPopup } from '../components/toolbarPopup/ToolbarPopup.tsx';
import { MORE_TOOL } from '../config/primaryToolsConstants.ts';
import type { ToolListProps } from '../toolbarTypes.ts';
import { type ColumnToolProps, getVisibleTools, type ToolColumn } from './collapsableToolsUtils.ts';
import { GroupedToolList } from './GroupedToolList.tsx';

function ColumnMoreTool(props: Omit<ColumnToolProps, 'toolName'>) {
  const { toolsId, collapsedTools, gridSizeName } = props;
  if (collapsedTools.length === 0) return null;

  const id = `more-tool-${toolsId}`;
  const popupId = `more-${toolsId}`;
  return (
    <ToolbarPopupTool id={id} popupId={popupId} toolName="more" name="More" preventFocus>
      <ToolbarPopup
        popupId={popupId}
        buttonSelector={`#${id} .Tool`}
        className={`MorePopup toolbar-size-${gridSizeName}`}
      >
        <GroupedToolList {...props} className="MorePopupContents" tools={collapsedTools} />
      </ToolbarPopup>
    </ToolbarPopupTool>
  );
}

/** A column of tools beside an editor. Those that do not fit go into a More tool. */
export function CollapsableTools(props: ToolColumn & ToolListProps & { toolsId: string }) {
  const { availableTools, collapseOrder, availableHeight, unavailableHeight, ...listProps } = props;
  const { toolsConfig } = props;
  const shownTools = getVisibleTools(props);
  const collapsedTools = availableTools.filter(
    (name) => !shownTools.includes(name) && !toolsConfig[name]?.hideWhenCollapsed,
  );
  const toolProps = { ...listProps, collapsedTools };

  return (
    <div className="CollapsableTools">
      <GroupedToolList {...toolProps} className="tools" tools={shownTools}>
        {!availableTools.includes(MORE_TOOL) && <ColumnMoreTool {...toolProps} />}
      </GroupedToolList>
    </div>
  );
}
