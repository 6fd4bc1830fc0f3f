import type { ComponentProps, ComponentType } from 'react';
import { Icon } from '#client/components/icons/Icon.tsx';
import { closePopup } from '#client/components/popupPanel/popupActions.ts';
import {
  getPopupIdTriggerClass,
  PopupId,
  type PopupStayOpenPredicate,
} from '#client/components/popupPanel/popupConstants.ts';
import { lazyView } from '#client/routing/lazyView.tsx';
import { useAppDispatch } from '#client/store/storeHooks.ts';
import type { ToolViewProps } from '#client/workspace/toolbar/toolbarTypes.ts';
import { ElementCreationSource } from '#common/elements/elementConstants.ts';
import { getElementTypeDefinition } from '#common/elements/elementRegistry.ts';
import { ToolbarPopupTool } from '../../ToolbarPopupTool.tsx';
import { ToolbarPopup } from '../../toolbarPopup/ToolbarPopup.tsx';
import type { UploadFormPlace } from './UploadForm.tsx';

const imagePopupStayActivePredicate: PopupStayOpenPredicate = (_popups, action) =>
  'source' in action && action.source === ElementCreationSource.IMAGE_SEARCH;

const createUploadTool = (
  toolName: string,
  popupId: string,
  className: string,
  iconName: ComponentProps<typeof Icon>['name'],
  Contents: ComponentType<UploadFormPlace>,
  stayActivePredicate?: PopupStayOpenPredicate,
) =>
  function UploadTool({ item, currentBoardId }: ToolViewProps) {
    const dispatch = useAppDispatch();

    return (
      <ToolbarPopupTool
        toolName={toolName}
        popupId={popupId}
        name={item.name}
        shortcut={getElementTypeDefinition(item.toolSettings?.elementType)?.tooltip}
        stayActivePredicate={stayActivePredicate}
        icon={<Icon name={iconName} />}
      >
        <ToolbarPopup
          popupId={popupId}
          buttonSelector={`.${getPopupIdTriggerClass(popupId)} .Icon`}
          className={className}
        >
          <Contents currentBoardId={currentBoardId} uploadCallbackFn={() => dispatch(closePopup(popupId))} />
        </ToolbarPopup>
      </ToolbarPopupTool>
    );
  };

export const FileTool = createUploadTool(
  'file',
  PopupId.FILE_UPLOAD,
  'file-upload-popup',
  'toolbar-upload',
  lazyView(() => import('./uploadPopupContents.tsx'), 'FileUploadPopupContents'),
);

export const ImageTool = createUploadTool(
  'image',
  PopupId.IMAGE,
  'image-popup',
  'toolbar-image',
  lazyView(() => import('../imageTool/popup/ImageSearchPopup.tsx'), 'ImageSearchPopup'),
  imagePopupStayActivePredicate,
);
