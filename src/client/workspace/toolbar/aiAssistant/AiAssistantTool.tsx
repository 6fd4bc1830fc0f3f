import { useEffect } from 'react';
import { ElementCreationSource } from '#common/elements/elementConstants.ts';
import { Icon } from '../../../components/icons/Icon.tsx';
import {
  getPopupIdTriggerClass,
  PopupId,
  type PopupStayOpenPredicate,
} from '../../../components/popupPanel/popupConstants.ts';
import { lazyView } from '../../../routing/lazyView.tsx';
import { useAppDispatch, useAppSelector } from '../../../store/storeHooks.ts';
import { getCurrentUser } from '../../../user/currentUserSelector.ts';
import { ToolbarPopupTool } from '../components/ToolbarPopupTool.tsx';
import { ToolbarPopup } from '../components/toolbarPopup/ToolbarPopup.tsx';
import type { ToolViewProps } from '../toolbarTypes.ts';
import { fetchAiAssistantShortcuts } from './promptShortcuts.ts';
import './AiAssistantTool.scss';

const AiPopupContent = lazyView(async () => (await import('./AiPopupContent.tsx')).AiPopupContent);

const isIdeaDrag: PopupStayOpenPredicate = (_popups, action) =>
  'source' in action && action.source === ElementCreationSource.AI_ASSISTANT;

export function AiAssistantTool({ item, currentBoardId }: ToolViewProps) {
  const dispatch = useAppDispatch();
  const segment = useAppSelector((state) => getCurrentUser(state).get('userSegment'));
  useEffect(() => void dispatch(fetchAiAssistantShortcuts(segment)), [dispatch, segment]);

  return (
    <ToolbarPopupTool
      toolName={PopupId.AI_ASSISTANT}
      name={item.name}
      stayActivePredicate={isIdeaDrag}
      icon={
        <span className="AiAssistantToolIcon">
          <Icon name="ai-auto" />
        </span>
      }
    >
      <ToolbarPopup
        popupId={PopupId.AI_ASSISTANT}
        buttonSelector={`.${getPopupIdTriggerClass(PopupId.AI_ASSISTANT)} .AiAssistantToolIcon`}
        ignoredClicksSelector=".FullScreenModal"
        distance={12}
      >
        <AiPopupContent currentBoardId={currentBoardId} />
      </ToolbarPopup>
    </ToolbarPopupTool>
  );
}
