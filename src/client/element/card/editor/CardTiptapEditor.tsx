import { ElementText, type ElementTextProps } from '../../../components/documentEditor/ElementText.tsx';
import { createLazyEditor } from '../../../components/documentEditor/lazyEditor.ts';
import { loadTextTools } from '../../../components/documentEditor/textToolsLoader.ts';

export const lazyCardEditor = createLazyEditor(async () => {
  const [{ CardLiveEditor }] = await Promise.all([import('./CardLiveEditor.tsx'), loadTextTools()]);
  return CardLiveEditor;
});

export const CardTiptapEditor = (props: Omit<ElementTextProps, 'className' | 'lazyEditor'>) => (
  <ElementText
    placeholder="Start typing..."
    {...props}
    elementId={props.noteId}
    className="CardTiptapEditor"
    lazyEditor={lazyCardEditor}
  />
);
