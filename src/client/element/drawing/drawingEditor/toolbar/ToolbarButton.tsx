import { Button, type ButtonProps } from '#client/components/buttons/Button.tsx';
import { TooltipSource } from '#client/components/tooltips/TooltipSource.tsx';
import { TooltipPosition } from '#client/components/tooltips/tooltipConstants.ts';
import { classNames } from '#client/utils/classNames.ts';
import { keepEditorFocus } from '#client/utils/dom/domUtil.ts';

type ToolbarButtonProps = ButtonProps & { label: string; shortcut?: string[] };

/** After a click, Space is for the drawing again: it moves the board, or closes the sketch. */
export const ToolbarButton = ({ label, shortcut, className, ...props }: ToolbarButtonProps) => (
  <TooltipSource
    enabled={!props['aria-expanded']}
    tooltipText={label}
    shortcut={shortcut}
    position={TooltipPosition.BOTTOM}
    distance={14}
    delay={700}
    triggerOnMouseEnter
  >
    <Button
      {...props}
      className={classNames('DrawingToolbarButton', className)}
      aria-label={label}
      onMouseDown={keepEditorFocus}
    />
  </TooltipSource>
);
