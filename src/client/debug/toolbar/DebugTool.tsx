/*
 * Renders a toolbar button that shows whether its tool is on in the store and dispatches the
 * opposite state on a click.
 */
import { pascalCase } from 'es-toolkit';
import { Button } from '../../components/buttons/Button.tsx';
import { useAppDispatch, useAppSelector } from '../../store/storeHooks.ts';
import { classNames } from '../../utils/classNames.ts';
import { toggleDebugTool } from '../debugActions.ts';
import type { DebugToolName } from '../debugConstants.ts';
import { isDebugToolbarToolEnabled } from '../debugStateSelector.ts';

/**
 * 'Drag and Drop' becomes DragAndDropDebugTool. The toolbar builds the class of the popup from it
 * too, so a new label renames both classes.
 */
export const getToolClass = (label: string) => `${pascalCase(label)}DebugTool`;

type DebugToolProps = { toolName: DebugToolName; label: string; onClick?: () => void };

/** The button that switches a tool on and off. */
export function DebugTool({ toolName, label, onClick }: DebugToolProps) {
  const dispatch = useAppDispatch();
  const isOn = useAppSelector(isDebugToolbarToolEnabled(toolName));

  return (
    <Button
      className={classNames('DebugTool', getToolClass(label), { active: isOn })}
      aria-pressed={isOn}
      // A text that is being edited stays so, and can be inspected.
      onMouseDown={(event) => event.preventDefault()}
      onClick={() => {
        // The caller's handler runs first, while the store still holds the state from before the
        // click.
        onClick?.();
        dispatch(toggleDebugTool({ toolName, enabled: !isOn }));
      }}
    >
      {label}
    </Button>
  );
}
