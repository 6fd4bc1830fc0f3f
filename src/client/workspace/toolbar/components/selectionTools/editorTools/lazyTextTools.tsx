import { useEffect, useState } from 'react';
import { logger } from '../../../../../logger/logger.ts';
import { loadOnceServed } from '../../../../../routing/loadOnceServed.ts';
import type { ToolViewProps } from '../../../toolbarTypes.ts';

type TextTools = typeof import('./textTools.tsx');

let loadedTools: TextTools | undefined;

/** Called along with the editor's own loading, so that the tools are there in the render in which editing starts. */
export async function loadTextTools() {
  try {
    loadedTools ??= await loadOnceServed(() => import('./textTools.tsx'));
  } catch (error) {
    logger.error('Failed to load the text tools', error);
  }
  return loadedTools;
}

export const lazyTextTool = (name: keyof TextTools) =>
  function LazyTextTool(props: ToolViewProps) {
    const [tools, setTools] = useState(loadedTools);
    useEffect(() => void loadTextTools().then(setTools), []);

    const View = tools?.[name];
    return View && <View {...props} />;
  };
