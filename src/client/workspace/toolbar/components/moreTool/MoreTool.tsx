import type { CSSProperties } from 'react';
import { PopupId, type PopupStayOpenPredicate } from '#client/components/popupPanel/popupConstants.ts';
import type { ToolViewProps } from '../../toolbarTypes.ts';
import { ToolbarItemsList } from '../ToolbarItemsList.tsx';
import { ToolbarPopupTool } from '../ToolbarPopupTool.tsx';
import { ToolbarPopup } from '../toolbarPopup/ToolbarPopup.tsx';

/** These popups stand inside this one, and would go with it. */
const INNER_POPUP_IDS = [PopupId.AI_ASSISTANT, PopupId.IMAGE];

const staysWithInnerPopup: PopupStayOpenPredicate = (popups, action) =>
  INNER_POPUP_IDS.some((id) => popups.get(id)?.(popups, action));

export function MoreTool({ item, ...listProps }: ToolViewProps) {
  const { uid, name, toolSettings: { items = [], groupSize = 1 } = {} } = item;
  const style = { '--popup-columns': Math.ceil(items.length / groupSize) } as CSSProperties;

  return (
    <ToolbarPopupTool
      id={uid}
      popupId={uid}
      toolName="more"
      name={name}
      stayActivePredicate={staysWithInnerPopup}
      preventFocus
    >
      <ToolbarPopup
        popupId={uid}
        buttonSelector={`#${uid} .Tool`}
        className={`MoreToolPopup toolbar-size-${listProps.gridSizeName}`}
      >
        <div className="MoreToolPopupContents" style={style}>
          <ToolbarItemsList {...listProps} items={items} />
        </div>
      </ToolbarPopup>
    </ToolbarPopupTool>
  );
}
