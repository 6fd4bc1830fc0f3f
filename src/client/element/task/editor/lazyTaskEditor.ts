import { createLazyEditor } from '../../../components/documentEditor/lazyEditor.ts';
import { loadTextTools } from '../../../components/documentEditor/textToolsLoader.ts';
import { preloadTaskTools } from '../../../workspace/toolbar/config/toolDefinitions/toolbarTaskToolConfig.ts';
import { lazyTitleEditor } from '../../titleEditor/TitleTiptapEditor.tsx';

/** The editor loads with all that the caret can reach from a to-do. */
export const lazyTaskEditor = createLazyEditor(async () => {
  const loads = [import('./TaskLiveEditor.tsx'), lazyTitleEditor.load(), loadTextTools(), preloadTaskTools()] as const;
  const [{ TaskLiveEditor }] = await Promise.all(loads);
  return TaskLiveEditor;
});
