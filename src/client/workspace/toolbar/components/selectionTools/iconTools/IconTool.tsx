import { ElementIcon } from '#client/components/elementIcon/ElementIcon.tsx';
import { Icon } from '#client/components/icons/Icon.tsx';
import { getAttachmentPreviewUri } from '#client/components/images/attachmentUtils.ts';
import { BackgroundImage } from '#client/components/images/BackgroundImage.tsx';
import { PopupId } from '#client/components/popupPanel/popupConstants.ts';
import { getAttachment } from '#client/element/attachments/attachmentsSelector.ts';
import { useAppSelector } from '#client/store/storeHooks.ts';
import { toCssUrl } from '#client/utils/cssUtil.ts';
import type { ToolViewProps } from '#client/workspace/toolbar/toolbarTypes.ts';
import type { MaybeElement } from '#common/elements/elementModel.ts';
import { getElementId, getIcon, getImage } from '#common/elements/utils/elementPropertyUtils.ts';
import { getIconString, getIconSvg } from '#common/icons/iconUtils.ts';
import { ToolbarPopupTool } from '../../ToolbarPopupTool.tsx';
import { ToolbarPopup } from '../../toolbarPopup/ToolbarPopup.tsx';
import { IconPopup } from './popup/IconPopup.tsx';
import './IconTool.scss';

export function IconToolPicture({ element }: { element: MaybeElement }) {
  const image = getImage(element);
  const upload = useAppSelector((state) => getAttachment(state, getElementId(element) ?? ''));
  const preview = getAttachmentPreviewUri(upload);
  const source = image?.regular ?? image?.original;
  const style = preview ? { backgroundImage: toCssUrl(preview) } : undefined;
  if (preview || source)
    return <BackgroundImage className="IconToolPicture IconToolImage" source={source} style={style} />;

  const icon = getIcon(element);
  if (!getIconSvg(icon) && !getIconString(icon)) return <Icon name="toolbar-image" />;

  return (
    <div className="IconToolPicture">
      <ElementIcon icon={icon} />
    </div>
  );
}

export const IconTool = ({ item, selectedElements }: ToolViewProps) => (
  <ToolbarPopupTool
    className="icon-tool-container"
    toolName={PopupId.ICON}
    name={item.name}
    icon={<IconToolPicture element={selectedElements.first()} />}
  >
    <ToolbarPopup popupId={PopupId.ICON} buttonSelector=".IconTool .icon" className="icon-popup">
      <IconPopup selectedElements={selectedElements} />
    </ToolbarPopup>
  </ToolbarPopupTool>
);
