import type { ContentState } from 'draft-js';
import { use, useState } from 'react';
import { isTaskList } from '#common/elements/utils/elementTypeUtils.ts';
import { BlockCardClipper } from '../../element/card/clipper/BlockCardClipper.tsx';
import { useConverterProps } from '../../element/card/universalCard/useConverterProps.ts';
import { getCurrentlyEditingElement } from '../../element/editing/currentlyEditingSelector.ts';
import { TaskIdContext } from '../../element/task/editor/taskIdContext.ts';
import { createTaskShortcutsPlugin } from '../../element/task/editor/taskShortcutsPlugin.ts';
import { takeTaskCaret } from '../../element/task/taskActions.ts';
import { TitleLeaveContext } from '../../element/titleEditor/titleLeaveContext.ts';
import { useAppSelector, useAppStore } from '../../store/storeHooks.ts';
import { classNames } from '../../utils/classNames.ts';
import type { LiveTextProps, TextKind } from '../documentEditor/elementTextTypes.ts';
import type { LiveEditor } from '../documentEditor/lazyEditor.ts';
import { StaticText } from '../documentEditor/static/StaticText.tsx';
import {
  COMMENT_PLUGINS,
  getTaskPlugins,
  RICH_TEXT_PLUGINS,
  SIMPLE_TEXT_PLUGINS,
  TITLE_PLUGINS,
} from './editorPlugins.ts';
import { BlockMentionSuggestions } from './plugins/mentions/BlockMentionSuggestions.tsx';
import { QuorvineEditor, type QuorvineEditorProps } from './quorvineEditor/QuorvineEditor.tsx';
import { ReadOnlyBlockText } from './quorvineEditor/ReadOnlyBlockText.tsx';
import { useBlockEditorProps } from './useBlockEditorProps.ts';

const MentioningEditor = (props: QuorvineEditorProps) => (
  <QuorvineEditor {...props}>
    {(editorState, editor) => <BlockMentionSuggestions editorState={editorState} editor={editor} />}
  </QuorvineEditor>
);

function RichTextEditor(props: LiveTextProps) {
  const converterProps = useConverterProps(props.noteId, props.isEditing);
  return (
    <MentioningEditor
      {...useBlockEditorProps(props)}
      {...converterProps}
      plugins={RICH_TEXT_PLUGINS}
      className={classNames('RichTextEditor', { CardEditor: props.noteId })}
    />
  );
}

function SimpleTextEditor(props: LiveTextProps) {
  return (
    <MentioningEditor
      {...useBlockEditorProps(props)}
      plugins={SIMPLE_TEXT_PLUGINS}
      className="SimpleTextEditor lines"
    />
  );
}

function CommentDraftJsEditor(props: LiveTextProps) {
  return <MentioningEditor {...useBlockEditorProps(props)} plugins={COMMENT_PLUGINS} />;
}

function TitleDraftJsEditor(props: LiveTextProps) {
  const isOfTaskList = useAppSelector((state) => isTaskList(getCurrentlyEditingElement(state)));
  return (
    <QuorvineEditor
      {...useBlockEditorProps(props)}
      plugins={TITLE_PLUGINS}
      className={classNames('TitleDraftJsEditor', { TaskListTitleDraftJsEditor: isOfTaskList })}
      leaveTitle={use(TitleLeaveContext)}
    />
  );
}

function TaskDraftJsEditor(props: LiveTextProps) {
  const store = useAppStore();
  const elementId = use(TaskIdContext);
  const [plugins] = useState(() => getTaskPlugins(createTaskShortcutsPlugin(store, elementId)));
  const editorProps = useBlockEditorProps(props);
  const takeStartCaret = () => takeTaskCaret(elementId) ?? editorProps.takeStartCaret?.();
  return (
    <MentioningEditor
      {...editorProps}
      plugins={plugins}
      className="TaskDraftJsEditor"
      takeStartCaret={takeStartCaret}
    />
  );
}

const EDITORS: Record<TextKind, LiveEditor> = {
  rich: RichTextEditor,
  caption: SimpleTextEditor,
  comment: CommentDraftJsEditor,
  title: TitleDraftJsEditor,
  task: TaskDraftJsEditor,
};

/** The block editors of all kinds of text arrive together, so the caret passes between them without a wait. */
export function BlockLiveText(props: LiveTextProps) {
  const { noteId, content, placeholder, searchQuery, editorRef } = props;
  const [clipping, setClipping] = useState<ContentState>();
  const KindEditor = EDITORS[props.kind ?? 'rich'];

  function renderText() {
    if (props.isEditing) return <KindEditor {...props} />;
    if (clipping) return <ReadOnlyBlockText content={clipping} plugins={RICH_TEXT_PLUGINS} />;
    return <StaticText content={content} placeholder={placeholder} query={searchQuery} ref={editorRef} />;
  }

  return (
    <>
      {renderText()}
      {noteId && <BlockCardClipper noteId={noteId} onClipping={setClipping} />}
    </>
  );
}
