import { type ContentState, Editor, EditorState } from 'draft-js';
import { noop } from 'es-toolkit';
import { useMemo } from 'react';
import { TEXT_ROOT_CLASS } from '../../documentEditor/textMarkup.ts';
import type { EditorPlugin } from '../plugins/pluginTypes.ts';
import { composePlugins, createCompositeDecorator } from '../plugins/utils/pluginHost.ts';

const READ_ONLY = { isEditable: false, isEditing: false, saveCurrentContent: noop };

/** Shows content that is not the stored one, and that only the plugins can draw. */
export function ReadOnlyBlockText({ content, plugins }: { content: ContentState; plugins: EditorPlugin[] }) {
  const editorProps = useMemo(() => {
    const editorState = EditorState.createWithContent(content, createCompositeDecorator(plugins, {}));
    const editor = { getEditorState: () => editorState, setEditorState: noop, getProps: () => READ_ONLY };
    return { ...composePlugins(plugins, editor), editorState };
  }, [content, plugins]);

  return (
    <div className={`${TEXT_ROOT_CLASS} Editor`}>
      <Editor {...editorProps} onChange={noop} readOnly />
    </div>
  );
}
