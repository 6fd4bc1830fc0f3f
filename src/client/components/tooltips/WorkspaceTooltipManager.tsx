/*
 * Draws the tooltip that the store holds, or nothing while it holds none. When the panel reports
 * that it is hidden, hideTooltip clears the store, which takes the panel away.
 */
import { useAppDispatch, useAppSelector } from '../../store/storeHooks.ts';
import { ShortcutKeyGroup } from '../shortcuts/ShortcutKeyGroup.tsx';
import { FloatingPanel } from './FloatingPanel.tsx';
import { hideTooltip } from './tooltipActions.ts';
import { getTooltipContent } from './tooltipSelector.ts';

export function WorkspaceTooltipManager({ mountPointSelector }: { mountPointSelector?: string }) {
  const dispatch = useAppDispatch();
  const content = useAppSelector(getTooltipContent);
  if (!content) return null;

  // The remaining fields go to the panel as they are. Its key is the selector, so a tooltip for
  // another target mounts a fresh panel. Below, "Ctrl+Alt+N" splits into Ctrl, Alt and N, and
  // "⌃⌘N" into its three characters.
  const { text, shortcut, className = 'small', ...panel } = content;
  return (
    <FloatingPanel
      key={panel.selector}
      {...panel}
      role="tooltip"
      className={className}
      mountPointSelector={mountPointSelector}
      onHide={() => dispatch(hideTooltip())}
    >
      <div className="primary-text">
        {text}
        {typeof shortcut === 'string' ? (
          <ShortcutKeyGroup shortcut={shortcut.match(/\w+|[^+]/g) ?? []} />
        ) : (
          <ShortcutKeyGroup shortcut={shortcut} preferSymbol />
        )}
      </div>
    </FloatingPanel>
  );
}
