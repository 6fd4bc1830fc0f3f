import { Icon } from '#client/components/icons/Icon.tsx';
import {
  getPopupIdTriggerClass,
  PopupId,
  type PopupStayOpenPredicate,
} from '#client/components/popupPanel/popupConstants.ts';
import { TooltipSource } from '#client/components/tooltips/TooltipSource.tsx';
import { TooltipPosition } from '#client/components/tooltips/tooltipConstants.ts';
import { withElementViews } from '#client/element/withElementViews.ts';
import { lazyView } from '#client/routing/lazyView.tsx';
import { preventDefault } from '#client/utils/dom/domUtil.ts';
import { ElementCreationSource } from '#common/elements/elementConstants.ts';
import { SECOND } from '#common/utils/timeUtil.ts';
import { ToolbarErrorBoundary } from '../components/ToolbarErrorBoundary.tsx';
import { ToolbarPopupTool } from '../components/ToolbarPopupTool.tsx';
import { ToolbarPopup } from '../components/toolbarPopup/ToolbarPopup.tsx';
import type { ToolViewProps } from '../toolbarTypes.ts';
import './AiAssistantTool.scss';

const AiPopupContent = lazyView(() => withElementViews(import('./AiPopupContent.tsx')), 'AiPopupContent');

const HINT_TIME = 5 * SECOND;

/** The popup stays open for ideas dragged out of it, and for other people's actions, which must not cost a prompt. */
const staysOpen: PopupStayOpenPredicate = (_popups, action) =>
  ('source' in action && action.source === ElementCreationSource.AI_ASSISTANT) || 'remote' in action;

/** The neighbouring tools are dragged, so an attempt to drag this one is answered with a hint. */
const AiAssistantToolIcon = () => (
  // biome-ignore lint/a11y/noStaticElementInteractions: it only keeps the browser from dragging the picture
  <div onDragStart={preventDefault}>
    <TooltipSource
      tooltipText="Click me"
      position={TooltipPosition.RIGHT}
      distance={12}
      duration={HINT_TIME}
      hideOnEvent="pointerdown"
      enabled
      fade
      triggerOnDrag
    >
      <span className="AiAssistantToolIcon is-animated">
        <Icon name="ai-assistant" />
      </span>
    </TooltipSource>
  </div>
);

const AiPopup = ({ currentBoardId }: Pick<ToolViewProps, 'currentBoardId'>) => (
  <ToolbarPopup
    popupId={PopupId.AI_ASSISTANT}
    className="ai-assistant no-padding"
    buttonSelector={`.${getPopupIdTriggerClass(PopupId.AI_ASSISTANT)}`}
    ignoredClicksSelector=".FullScreenModal"
    distance={12}
  >
    <AiPopupContent currentBoardId={currentBoardId} />
  </ToolbarPopup>
);

export const AiAssistantTool = ({ item, currentBoardId }: ToolViewProps) => (
  <div className="AiAssistantTool">
    <ToolbarErrorBoundary currentBoardId={currentBoardId}>
      <ToolbarPopupTool
        toolName={PopupId.AI_ASSISTANT}
        name={item.name}
        stayActivePredicate={staysOpen}
        icon={<AiAssistantToolIcon />}
      >
        <AiPopup currentBoardId={currentBoardId} />
      </ToolbarPopupTool>
    </ToolbarErrorBoundary>
  </div>
);
