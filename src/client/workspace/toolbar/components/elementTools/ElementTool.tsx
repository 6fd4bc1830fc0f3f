import { kebabCase } from 'es-toolkit';
import { useEffect, useState } from 'react';
import { ElementCreationSource } from '#common/elements/elementConstants.ts';
import { Icon } from '../../../../components/icons/Icon.tsx';
import { isIconName } from '../../../../components/icons/iconSets.ts';
import { TooltipSource } from '../../../../components/tooltips/TooltipSource.tsx';
import {
  DraggableElementCreationTool,
  type DraggableElementCreationToolProps,
} from '../../../../element/dnd/DraggableElementCreationTool.tsx';
import { getDefaultElementOffset, getMobileElementOffset } from '../../../../element/dnd/dragPositionUtils.ts';
import { selectIsMobileAppMode } from '../../../../platform/platformSelector.ts';
import { useAppSelector } from '../../../../store/storeHooks.ts';
import { classNames } from '../../../../utils/classNames.ts';
import { getToolTooltipPosition, Tool } from '../Tool.tsx';
import './ElementTool.scss';

const BOUNCE_TIME = 400;
const HINT_TIME = 5000;

/** Only upwards: a finger that moves sideways scrolls the toolbar. */
const MOBILE_TOOL_OPTIONS = { dragAngleRanges: [{ start: 70, end: 110 }] };

type ElementToolProps = Omit<DraggableElementCreationToolProps, 'creationSource' | 'getElementOffset' | 'children'> & {
  /** Names the tool's id, its class and its picture: "TASK_LIST" gives "element-tool-task-list" and "element-task-list". */
  toolName: string;
  name?: string;
};

/** Creates an element where it is dragged to. A click only says so. */
export function ElementTool({ toolName, name, ...creation }: ElementToolProps) {
  const isMobile = useAppSelector(selectIsMobileAppMode);
  const [isBouncing, setIsBouncing] = useState(false);
  const bounce = () => setIsBouncing(true);

  useEffect(() => {
    if (!isBouncing) return;
    const timer = setTimeout(() => setIsBouncing(false), BOUNCE_TIME);
    return () => clearTimeout(timer);
  }, [isBouncing]);

  const key = kebabCase(toolName);
  const id = `element-tool-${key}`;
  const iconName = `element-${key}`;
  const animationClass = isBouncing && (isMobile ? 'bounce-animation-mobile' : 'bounce-animation-desktop');

  return (
    <div id={id} className={classNames('ElementToolDraggable', id)}>
      <DraggableElementCreationTool
        {...creation}
        creationSource={ElementCreationSource.TOOLBAR}
        touchOptions={isMobile ? MOBILE_TOOL_OPTIONS : undefined}
        getElementOffset={isMobile ? getMobileElementOffset : getDefaultElementOffset}
      >
        <TooltipSource
          tooltipText="Drag me"
          position={getToolTooltipPosition(isMobile)}
          distance={12}
          delay={BOUNCE_TIME}
          duration={HINT_TIME}
          hideOnEvent="pointerdown"
          enabled
          fade
          forceDelay
          pollPosition
          triggerOnClick
        >
          <Tool className={classNames('ElementTool', id, animationClass)} name={name} onClick={bounce} isDraggable>
            {isIconName(iconName) && <Icon name={iconName} />}
          </Tool>
        </TooltipSource>
      </DraggableElementCreationTool>
    </div>
  );
}
