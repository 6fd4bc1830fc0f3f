import { kebabCase } from 'es-toolkit';
import { type MouseEvent, useEffect, useState } from 'react';
import { Icon } from '#client/components/icons/Icon.tsx';
import { type IconName, isIconName } from '#client/components/icons/iconSets.ts';
import { unlessRefused } from '#client/element/actions/RefusedEditError.ts';
import { createElementInView } from '#client/element/dnd/creationDragActions.ts';
import {
  DraggableElementCreationTool,
  type DraggableElementCreationToolProps,
} from '#client/element/dnd/DraggableElementCreationTool.tsx';
import { DragHint } from '#client/element/dnd/DragHint.tsx';
import { getDefaultElementOffset, getMobileElementOffset } from '#client/element/dnd/dragPositionUtils.ts';
import { selectIsMobileAppMode } from '#client/platform/platformSelector.ts';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import { classNames } from '#client/utils/classNames.ts';
import { getCurrentOnboardingStep } from '#client/workspace/onboarding/onboardingSelector.ts';
import { ElementCreationSource } from '#common/elements/elementConstants.ts';
import { getElementTypeDefinition } from '#common/elements/elementRegistry.ts';
import { getToolTooltipPosition, Tool } from '../Tool.tsx';
import './ElementTool.scss';

const BOUNCE_TIME = 400;

/** A finger drags a tool only upwards: one that moves sideways scrolls the toolbar. */
const MOBILE_TOOL_OPTIONS = { dragAngleRanges: [{ start: 70, end: 110 }] };

type ElementToolProps = Omit<DraggableElementCreationToolProps, 'creationSource' | 'getElementOffset' | 'children'> & {
  /** Names the tool's id, class and picture: "TASK_LIST" gives "element-tool-task-list" and "element-task-list". */
  toolName: string;
  name?: string;
  /** A picture other than the one that `toolName` gives. */
  iconName?: IconName;
};

/** Creates an element where it is dragged to. A click only says so; a key puts it into the middle of the view. */
export function ElementTool({ toolName, name, iconName, ...creation }: ElementToolProps) {
  const isMobile = useAppSelector(selectIsMobileAppMode);
  // The tour says in its own tip what to drag.
  const hasTourTip = useAppSelector((state) => !!getCurrentOnboardingStep(state)?.tip);
  const [isBouncing, setIsBouncing] = useState(false);
  const dispatch = useAppDispatch();
  const creationProps = { ...creation, creationSource: ElementCreationSource.TOOLBAR };

  function handleClick({ detail, currentTarget }: MouseEvent<HTMLElement>) {
    setIsBouncing(true);
    // With the focus on the tool, the Space that moves the canvas would create an element.
    if (detail > 0) currentTarget.blur();
  }

  function createInView() {
    unlessRefused(() => dispatch(createElementInView(creationProps)));
    creation.onDragEnd?.();
  }

  useEffect(() => {
    if (!isBouncing) return;
    const timer = setTimeout(() => setIsBouncing(false), BOUNCE_TIME);
    return () => clearTimeout(timer);
  }, [isBouncing]);

  const key = kebabCase(toolName);
  const id = `element-tool-${key}`;
  const picture = iconName ?? `element-${key}`;
  const animationClass = isBouncing && (isMobile ? 'bounce-animation-mobile' : 'bounce-animation-desktop');

  return (
    <div id={id} className={classNames('ElementToolDraggable', id)}>
      <DraggableElementCreationTool
        {...creationProps}
        touchOptions={isMobile ? MOBILE_TOOL_OPTIONS : undefined}
        getElementOffset={isMobile ? getMobileElementOffset : getDefaultElementOffset}
      >
        <DragHint position={getToolTooltipPosition(isMobile)} delay={BOUNCE_TIME} enabled={!hasTourTip}>
          <Tool
            className={classNames('ElementTool', id, animationClass)}
            name={name}
            onClick={handleClick}
            onKeyPress={createInView}
            isDraggable
            tooltipText={name}
            shortcut={toolName === creation.elementType ? getElementTypeDefinition(toolName)?.tooltip : undefined}
          >
            {isIconName(picture) && <Icon name={picture} />}
          </Tool>
        </DragHint>
      </DraggableElementCreationTool>
    </div>
  );
}
