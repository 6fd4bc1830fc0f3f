import { createLazyEditor } from '#client/components/documentEditor/lazyEditor.ts';
import { loadTextTools } from '#client/components/documentEditor/textToolsLoader.ts';
import { preloadTaskTools } from '#client/workspace/toolbar/config/toolDefinitions/toolbarTaskToolConfig.ts';
import { lazyTitleEditor } from '../../titleEditor/TitleTiptapEditor.tsx';

/** The editor loads with all that the caret can reach from a to-do. */
export const lazyTaskEditor = createLazyEditor(async () => {
  const loads = [import('./TaskLiveEditor.tsx'), lazyTitleEditor.load(), loadTextTools(), preloadTaskTools()] as const;
  const [{ TaskLiveEditor }] = await Promise.all(loads);
  return TaskLiveEditor;
});
