import { useState } from 'react';
import { useAppStore } from '../../store/storeHooks.ts';
import { shouldUseTiptapEditor } from './conversionGate.ts';
import { LiveTextLoader, type LiveTextLoaderProps } from './LiveTextLoader.tsx';
import { createLazyEditor } from './lazyEditor.ts';
import { loadTextTools } from './textToolsLoader.ts';

const lazyBlockEditor = createLazyEditor(async () => {
  const [{ BlockLiveText }] = await Promise.all([import('../editor/BlockLiveText.tsx'), loadTextTools()]);
  return BlockLiveText;
});

/** The editor is chosen when editing starts, and is not changed under the user's hands. */
export function EditorSwitch(props: LiveTextLoaderProps) {
  const { isEditing, textContent } = props;
  const { getState } = useAppStore();
  const [choice, setChoice] = useState(() => ({ isEditing, isTiptap: shouldUseTiptapEditor(getState(), textContent) }));
  if (choice.isEditing !== isEditing) {
    setChoice({ isEditing, isTiptap: isEditing ? shouldUseTiptapEditor(getState(), textContent) : choice.isTiptap });
  }

  if (choice.isTiptap) return <LiveTextLoader {...props} />;
  return <LiveTextLoader {...props} key="block" lazyEditor={lazyBlockEditor} />;
}
