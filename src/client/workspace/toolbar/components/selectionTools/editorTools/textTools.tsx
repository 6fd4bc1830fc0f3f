import { Icon } from '#client/components/icons/Icon.tsx';
import type { IconName } from '#client/components/icons/iconSets.ts';
import { classNames } from '#client/utils/classNames.ts';
import { preventDefault } from '#client/utils/dom/domUtil.ts';
import type { ToolViewProps } from '#client/workspace/toolbar/toolbarTypes.ts';
import { ToolbarPopupTool } from '../../ToolbarPopupTool.tsx';
import { ToolbarPopup } from '../../toolbarPopup/ToolbarPopup.tsx';
import type { ToggledFormatName } from './formatters/textFormatter.ts';
import { useTextFormat } from './formatters/useTextFormatter.ts';
import { RichTextTool } from './RichTextTool.tsx';
import { TextColorRows } from './textColor/TextColorRows.tsx';
import { BlockStyleList } from './textStyle/BlockStyleList.tsx';

const createFormatTool = (name: ToggledFormatName, iconName: IconName, className?: string) =>
  function FormatTool({ item }: ToolViewProps) {
    const { isActive, isEnabled, apply } = useTextFormat((formatter) => formatter.toggled(name));
    return <RichTextTool {...{ className, item, iconName, isActive }} disabled={!isEnabled} onClick={apply} />;
  };

export const TextStyleTool = ({ item: { uid, name, toolSettings }, selectedElements }: ToolViewProps) => (
  <ToolbarPopupTool
    id={uid}
    popupId={uid}
    toolName="style"
    className="TiptapTextStyleTool TextStyleRichTextToolContainer"
    toolClassName="TiptapTextStyleToolButton TextStyleRichTextTool"
    name={name}
    icon={
      <span className="text-style-icon">
        <Icon name="toolbar-text-color" />
      </span>
    }
    preventFocus
  >
    <ToolbarPopup
      popupId={uid}
      buttonSelector={`#${uid} .icon`}
      className="TextStylePopup TextStyleRichTextPopup"
      contentClassName={classNames('TextStylePopupContent', { 'color-only': !toolSettings?.showBlockStyleTools })}
      onMouseDown={preventDefault}
    >
      {toolSettings?.showBlockStyleTools && <BlockStyleList />}
      <TextColorRows element={selectedElements.first()} />
    </ToolbarPopup>
  </ToolbarPopupTool>
);

export { HyperlinkTool } from './hyperlink/HyperlinkTool.tsx';

export const BoldTool = createFormatTool('bold', 'toolbar-bold', 'bold');
export const ItalicTool = createFormatTool('italic', 'toolbar-italic', 'italic');
export const StrikeTool = createFormatTool('strike', 'toolbar-strikethrough', 'strikethrough');
export const BulletedListTool = createFormatTool('bulletList', 'toolbar-list', 'unordered-list-item');
export const OrderedListTool = createFormatTool('orderedList', 'toolbar-numlist', 'ordered-list-item');
export const CenterTextTool = createFormatTool('center', 'toolbar-center-text');
