import { ElementText, type ElementTextProps } from '#client/components/documentEditor/ElementText.tsx';
import { createLazyEditor } from '#client/components/documentEditor/lazyEditor.ts';
import { loadTextTools } from '#client/components/documentEditor/textToolsLoader.ts';

export const lazyCardEditor = createLazyEditor(async () => {
  const [{ CardLiveEditor }] = await Promise.all([import('./CardLiveEditor.tsx'), loadTextTools()]);
  return CardLiveEditor;
});

export const CardTiptapEditor = (props: Omit<ElementTextProps, 'className' | 'lazyEditor'>) => (
  <ElementText
    placeholder="Start typing..."
    place={props.noteId ? { elementId: props.noteId, field: 'textContent' } : undefined}
    {...props}
    className="CardTiptapEditor"
    lazyEditor={lazyCardEditor}
  />
);
