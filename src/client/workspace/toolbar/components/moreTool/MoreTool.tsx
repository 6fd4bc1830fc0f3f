import type { CSSProperties } from 'react';
import { PopupId, type PopupStayOpenPredicate } from '#client/components/popupPanel/popupConstants.ts';
import type { ToolViewProps } from '../../toolbarTypes.ts';
import { ToolbarItemsList } from '../ToolbarItemsList.tsx';
import { ToolbarPopupTool } from '../ToolbarPopupTool.tsx';
import { ToolbarPopup } from '../toolbarPopup/ToolbarPopup.tsx';

/** The assistant's popup stands inside this one, and would go with it. */
const staysWithAssistant: PopupStayOpenPredicate = (popups, action) =>
  Boolean(popups.get(PopupId.AI_ASSISTANT)?.(popups, action));

export function MoreTool({ item, ...listProps }: ToolViewProps) {
  const { uid, name, toolSettings: { items = [], groupSize = 1 } = {} } = item;
  const style = { '--popup-columns': Math.ceil(items.length / groupSize) } as CSSProperties;

  return (
    <ToolbarPopupTool
      id={uid}
      popupId={uid}
      toolName="more"
      name={name}
      stayActivePredicate={staysWithAssistant}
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
