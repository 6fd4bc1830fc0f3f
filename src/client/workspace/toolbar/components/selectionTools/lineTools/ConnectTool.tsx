import { Icon } from '#client/components/icons/Icon.tsx';
import { unlessRefused } from '#client/element/actions/RefusedEditError.ts';
import { useAppDispatch } from '#client/store/storeHooks.ts';
import type { ToolViewProps } from '#client/workspace/toolbar/toolbarTypes.ts';
import { ToolbarTool } from '../../ToolbarTool.tsx';
import { connectElementsWithLines } from './connectElementsWithLines.ts';

export function ConnectTool({ item, selectedElementIds }: ToolViewProps) {
  const dispatch = useAppDispatch();
  const connect = () => unlessRefused(() => dispatch(connectElementsWithLines(selectedElementIds)));

  return (
    <ToolbarTool className="ConnectTool" name={item.name} tooltipText={item.tooltipText} onClick={connect}>
      <Icon name="toolbar-connect" />
    </ToolbarTool>
  );
}
