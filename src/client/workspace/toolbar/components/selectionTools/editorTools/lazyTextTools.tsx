import { useEffect, useState } from 'react';
import { setTextToolsLoader } from '#client/components/documentEditor/textToolsLoader.ts';
import { logger } from '#client/logger/logger.ts';
import { loadOnceServed } from '#client/routing/loadOnceServed.ts';
import type { ToolViewProps } from '#client/workspace/toolbar/toolbarTypes.ts';

type TextTools = typeof import('./textTools.tsx');

let loadedTools: TextTools | undefined;

async function loadTools() {
  try {
    loadedTools ??= await loadOnceServed(() => import('./textTools.tsx'));
  } catch (error) {
    logger.error('Failed to load the text tools', error);
  }
  return loadedTools;
}

setTextToolsLoader(loadTools);

export const lazyTextTool = (name: keyof TextTools) =>
  function LazyTextTool(props: ToolViewProps) {
    const [tools, setTools] = useState(loadedTools);
    useEffect(() => void loadTools().then(setTools), []);

    const View = tools?.[name];
    return View && <View {...props} />;
  };
