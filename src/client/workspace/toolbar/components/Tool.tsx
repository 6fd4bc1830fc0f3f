import type { KeyboardEvent, MouseEventHandler, ReactNode } from 'react';
import { Button } from '#client/components/buttons/Button.tsx';
import { TooltipSource } from '#client/components/tooltips/TooltipSource.tsx';
import type { TooltipContent } from '#client/components/tooltips/tooltipActions.ts';
import { TooltipPosition } from '#client/components/tooltips/tooltipConstants.ts';
import { getPlatformFeaturesSelector, selectIsMobileAppMode } from '#client/platform/platformSelector.ts';
import { useAppSelector } from '#client/store/storeHooks.ts';
import { classNames } from '#client/utils/classNames.ts';
import { preventDefault } from '#client/utils/dom/domUtil.ts';
import './Tool.scss';

const TOOLTIP_DELAY = 700;

export type ToolProps = {
  id?: string;
  className?: string;
  name?: string;
  /** Given, true or false, by the tools that switch something on and off. */
  isActive?: boolean;
  isDraggable?: boolean;
  disabled?: boolean;
  onClick?: MouseEventHandler;
  /** Enter or Space on a draggable tool, which the keyboard cannot drag. */
  onKeyPress?: () => void;
  /** Leaves the focus, and an editor's selection, where it is. */
  preventFocusChange?: boolean;
  tooltipText?: string;
  shortcut?: TooltipContent['shortcut'];
  /** The picture. */
  children?: ReactNode;
};

export const getToolTooltipPosition = (isMobile: boolean) => (isMobile ? TooltipPosition.TOP : TooltipPosition.RIGHT);

export function Tool(props: ToolProps) {
  const { id, name, isActive, isDraggable, disabled, onClick, onKeyPress, tooltipText, shortcut, children } = props;
  const isMobile = useAppSelector(selectIsMobileAppMode);
  const supportsMouse = useAppSelector((state) => getPlatformFeaturesSelector(state).supportsMouse);

  const states = { active: isActive, draggable: isDraggable, hoverable: !isMobile && supportsMouse, disabled };
  const rootProps = {
    id,
    onClick,
    className: classNames('Tool', props.className, states),
    ...(props.preventFocusChange && { onPointerDown: preventDefault, onMouseDown: preventDefault }),
  };

  function handleKeyDown(event: KeyboardEvent) {
    if (event.key !== 'Enter' && event.key !== ' ') return;
    event.preventDefault();
    event.stopPropagation();
    if (!event.repeat) onKeyPress?.();
  }

  const contents = (
    <div className="contents">
      <TooltipSource
        enabled={Boolean(tooltipText)}
        tooltipText={tooltipText}
        shortcut={shortcut}
        position={getToolTooltipPosition(isMobile)}
        distance={24}
        delay={TOOLTIP_DELAY}
        triggerOnMouseEnter
        pollPosition
      >
        <div className="icon">{children}</div>
      </TooltipSource>
      {name && <span className="tool-name">{name}</span>}
    </div>
  );

  // A tool without a click of its own may stand inside a popup's trigger.
  if (!onClick) return <div {...rootProps}>{contents}</div>;
  if (isDraggable) {
    return (
      // biome-ignore lint/a11y/useSemanticElements: some browsers start no drag from a button
      <div {...rootProps} role="button" tabIndex={0} onKeyDown={handleKeyDown}>
        {contents}
      </div>
    );
  }
  return (
    <Button {...rootProps} aria-pressed={isActive} aria-disabled={disabled} onClick={disabled ? undefined : onClick}>
      {contents}
    </Button>
  );
}
