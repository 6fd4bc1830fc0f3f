import { useState } from 'react';
import type { ToolbarState } from '../toolbarTypes.ts';
import { createToolbarList } from '../utils/toolbarAvailableToolsUtils.ts';
import { rebuildToolbarStack, type ToolbarStackProps } from '../utils/toolbarStackUtils.ts';

function createInitialStack({ defaultToolbarType, selection, getSources }: ToolbarStackProps): ToolbarState {
  return { focusIndex: 0, toolbars: [createToolbarList(defaultToolbarType, getSources(selection), selection)] };
}

/** The stack is rebuilt within the render that brings a new selection, so the old tools never show beside it. */
export function useToolbarState(props: ToolbarStackProps): ToolbarState {
  const { selection, defaultToolbarType } = props;
  const build = (stack: ToolbarState) => ({ selection, defaultToolbarType, stack: rebuildToolbarStack(stack, props) });
  const [built, setBuilt] = useState(() => build(createInitialStack(props)));

  if (built.selection !== selection || built.defaultToolbarType !== defaultToolbarType) setBuilt(build(built.stack));
  return built.stack;
}
