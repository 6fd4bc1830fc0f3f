import type { ChainedCommands, Editor } from '@tiptap/core';
import { JsonAlignment, JsonMarkType, JsonNodeType } from '#common/documentEditor/jsonContent.ts';
import { isListTypeClosestActive } from '../../../../../components/documentEditor/listQueries.ts';
import {
  useActiveTiptapEditorCallback,
  useTiptapActiveEditorSelector,
} from '../../../../../components/documentEditor/store/tiptapEditorStoreHooks.ts';
import { Icon } from '../../../../../components/icons/Icon.tsx';
import type { IconName } from '../../../../../components/icons/iconSets.ts';
import { preventDefault } from '../../../../../utils/dom/domUtil.ts';
import type { ToolViewProps } from '../../../toolbarTypes.ts';
import { ToolbarPopupTool } from '../../ToolbarPopupTool.tsx';
import { ToolbarPopup } from '../../toolbarPopup/ToolbarPopup.tsx';
import { RichTextTool } from './RichTextTool.tsx';
import { TiptapTextColorRows } from './textColor/TiptapTextColorRows.tsx';
import { BlockStyleList } from './textStyle/BlockStyleList.tsx';

type TextFormat = {
  iconName: IconName;
  isActive: (editor: Editor) => boolean;
  isEnabled?: (editor: Editor) => boolean;
  toggle: (commands: ChainedCommands, isActive: boolean) => ChainedCommands;
};

function createFormatTool({ iconName, isActive, isEnabled = () => true, toggle }: TextFormat) {
  const selectIsActive = (editor?: Editor) => Boolean(editor && isActive(editor));
  const selectIsEnabled = (editor?: Editor) => Boolean(editor && isEnabled(editor));
  // The focus is elsewhere when the tool was reached by keyboard.
  const run = (editor?: Editor) => editor && toggle(editor.chain().focus(), isActive(editor)).run();

  return function FormatTool({ item }: ToolViewProps) {
    const active = useTiptapActiveEditorSelector(selectIsActive);
    const enabled = useTiptapActiveEditorSelector(selectIsEnabled);
    const handleClick = useActiveTiptapEditorCallback(run);
    return <RichTextTool item={item} iconName={iconName} isActive={active} disabled={!enabled} onClick={handleClick} />;
  };
}

const createMarkTool = (mark: JsonMarkType, iconName: IconName) =>
  createFormatTool({
    iconName,
    isActive: (editor) => editor.isActive(mark),
    toggle: (commands) => commands.toggleMark(mark),
  });

const createListTool = (listType: JsonNodeType, iconName: IconName) =>
  createFormatTool({
    iconName,
    isActive: isListTypeClosestActive(listType),
    toggle: (commands) => commands.toggleList(listType, JsonNodeType.listItem),
  });

export const TextStyleTool = ({ item: { uid, name, toolSettings }, selectedElements }: ToolViewProps) => (
  <ToolbarPopupTool
    id={uid}
    popupId={uid}
    toolName="style"
    name={name}
    icon={<Icon name="toolbar-text-color" />}
    preventFocus
  >
    <ToolbarPopup popupId={uid} buttonSelector={`#${uid} .icon`} onMouseDown={preventDefault}>
      {toolSettings?.showBlockStyleTools && <BlockStyleList />}
      <TiptapTextColorRows element={selectedElements.first()} />
    </ToolbarPopup>
  </ToolbarPopupTool>
);

export { HyperlinkTool } from './hyperlink/HyperlinkTool.tsx';

export const BoldTool = createMarkTool(JsonMarkType.bold, 'toolbar-bold');
export const ItalicTool = createMarkTool(JsonMarkType.italic, 'toolbar-italic');
export const StrikeTool = createMarkTool(JsonMarkType.strike, 'toolbar-strikethrough');
export const BulletedListTool = createListTool(JsonNodeType.bulletList, 'toolbar-list');
export const OrderedListTool = createListTool(JsonNodeType.orderedList, 'toolbar-numlist');

export const CenterTextTool = createFormatTool({
  iconName: 'toolbar-center-text',
  isActive: (editor) => editor.isActive({ textAlign: JsonAlignment.center }),
  isEnabled: (editor) => editor.can().setTextAlign(JsonAlignment.center),
  toggle: (commands, isActive) => (isActive ? commands.unsetTextAlign() : commands.setTextAlign(JsonAlignment.center)),
});
