import { shouldUseTiptapEditor } from '#client/components/documentEditor/conversionGate.ts';
import { getCurrentBoardId } from '#client/currentBoard/currentBoardIdSelector.ts';
import { useAppSelector } from '#client/store/storeHooks.ts';
import { classNames } from '#client/utils/classNames.ts';
import { GRID } from '#client/utils/grid/gridConstants.ts';
import { getGridSizeName } from '#client/utils/grid/gridSizeSelector.ts';
import { useVirtualKeyboardHeight } from '#client/utils/keyboard/virtualKeyboardHeight.ts';
import { RichTextToolList } from '#client/workspace/toolbar/components/selectionTools/editorTools/RichTextToolList.tsx';
import { ToolbarItemsList } from '#client/workspace/toolbar/components/ToolbarItemsList.tsx';
import { ToolbarMeasure } from '#client/workspace/toolbar/components/ToolbarMeasure.tsx';
import { TOOL_SETS } from '#client/workspace/toolbar/config/toolbarToolConfig.ts';
import { useToolbarSelection } from '#client/workspace/toolbar/hooks/useToolbarSelection.ts';
import { useToolbarSize } from '#client/workspace/toolbar/hooks/useToolbarSize.ts';
import { getToolbarItemUID } from '#client/workspace/toolbar/utils/toolbarAvailableToolsUtils.ts';
import { collapseToolbarList } from '#client/workspace/toolbar/utils/toolbarCollapseUtils.ts';

const LIST_ID = 'document-modal';

const DOCUMENT_MODAL_TOOLBAR_ITEMS = TOOL_SETS.TEXT_EDITING_INLINE_AND_BLOCK.map((tool) => ({
  ...tool,
  uid: getToolbarItemUID(tool.id, LIST_ID),
}));

type Props = {
  /** The text as it is stored. */
  textContent: unknown;
  isEditing: boolean;
  startEditing: () => void;
};

/** The text tools. While the text is not being edited they rest, and a click on them starts the editing. */
export function DocumentModalSidebar({ textContent, isEditing, startEditing }: Props) {
  const selection = useToolbarSelection();
  const currentBoardId = useAppSelector(getCurrentBoardId) ?? '';
  const size = useToolbarSize(useAppSelector(getGridSizeName));
  const availableHeight = size.toolbarHeight - useVirtualKeyboardHeight();
  const isForBlockEditor = useAppSelector((state) => !shouldUseTiptapEditor(state, textContent));
  const gridSizeName = isForBlockEditor ? GRID.LARGE.name : size.adjustedGridSize.name;
  const listProps = { ...selection, currentBoardId, gridSizeName };

  return (
    // biome-ignore lint/a11y: the keyboard starts editing from the title
    <div
      className={classNames('DocumentModalSidebar', `toolbar-size-${gridSizeName}`, {
        DocumentModalDraftJsSidebar: isForBlockEditor,
        disabled: !isEditing,
      })}
      onClick={isEditing ? undefined : startEditing}
    >
      <ToolbarMeasure setAvailableHeight={size.setToolbarHeightMeasurement} />
      <div
        className="DocumentModalTools SubToolList RichTextToolList"
        role="toolbar"
        aria-label="Text tools"
        inert={!isEditing}
      >
        {isForBlockEditor ? (
          <RichTextToolList {...listProps} availableHeight={availableHeight} />
        ) : (
          <ToolbarItemsList
            {...listProps}
            items={collapseToolbarList(
              { id: LIST_ID, items: DOCUMENT_MODAL_TOOLBAR_ITEMS },
              availableHeight,
              gridSizeName,
            )}
          />
        )}
      </div>
    </div>
  );
}
