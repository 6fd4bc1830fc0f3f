import { Icon } from '#client/components/icons/Icon.tsx';
import { useAppDispatch } from '#client/store/storeHooks.ts';
import { handleNavigation } from '#client/workspace/shortcuts/navigationKeyboardShortcutActions.ts';
import { ToolbarTool } from '#client/workspace/toolbar/components/ToolbarTool.tsx';
import type { ToolViewProps } from '#client/workspace/toolbar/toolbarTypes.ts';

/** Does what a double tap does, which nobody guesses. */
export function MobileOpenTool({ item, selectedElements }: ToolViewProps) {
  const dispatch = useAppDispatch();
  const element = selectedElements.first();

  return (
    <ToolbarTool name={item.name} onClick={() => element && dispatch(handleNavigation(element))}>
      <Icon name="toolbar-open" />
    </ToolbarTool>
  );
}
