import { Editor, EditorState } from 'draft-js';
import {
  type CSSProperties,
  type ReactNode,
  type Ref,
  type SyntheticEvent,
  useEffectEvent,
  useImperativeHandle,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
  useSyncExternalStore,
} from 'react';
import type { UnsavedEdit } from '#client/element/drafts/keepDraft.ts';
import { useDraft } from '#client/element/drafts/useDraft.ts';
import { getCurrentlyEditingElement } from '#client/element/editing/currentlyEditingSelector.ts';
import { useAppSelector } from '#client/store/storeHooks.ts';
import { classNames } from '#client/utils/classNames.ts';
import { useUpdatedRef } from '#client/utils/react/useUpdatedRef.ts';
import { selectIsUndoingOrRedoing } from '#client/utils/undoRedo/undoRedoSelector.ts';
import type { RawContent } from '#common/documentEditor/rawContent.ts';
import { getSpellCheckStatus } from '#common/electron/electronSelectors.ts';
import { isElementConversionPostponed } from '#common/elements/utils/elementPropertyUtils.ts';
import { deepEqual } from '#common/utils/equality.ts';
import { TEXT_ROOT_CLASS } from '../../documentEditor/textMarkup.ts';
import { isEmptyEditor } from '../customRichUtils/blocks.ts';
import { fromRawContent, toRawContent } from '../customRichUtils/rawConversion.ts';
import type { EditorHostProps, EditorPlugin, PluginFunctions } from '../plugins/pluginTypes.ts';
import { isCentered } from '../plugins/styleShortcuts/styleCommands.ts';
import { composePlugins, createCompositeDecorator } from '../plugins/utils/pluginHost.ts';
import { createEditingSession } from './editingSession.ts';
import { placeCaret, typeBufferedText } from './startTyping.ts';
import { useActiveSession } from './useActiveSession.ts';
import { useMouseUpOutsideWindow } from './useMouseUpOutsideWindow.ts';
import './QuorvineEditor.scss';

const EMPTY_CONTENT: RawContent = { blocks: [], entityMap: {} };

export type QuorvineEditorProps = EditorHostProps & {
  textContent: RawContent;
  /** The same list for as long as the editor lives. */
  plugins: EditorPlugin[];
  saveContent: (content: RawContent, transactionId?: number) => void;
  /** What `saveContent` would save. It is kept on this device, for the case that the page dies. */
  getEdit: (content: RawContent, before: RawContent) => UnsavedEdit | undefined;
  /** Says whether the text was taken, which empties the editor. */
  onSubmit?: (content: RawContent) => boolean;
  placeholder?: string;
  className?: string;
  editorRef?: Ref<HTMLDivElement>;
  /** Drawn after the text. */
  children?: (editorState: EditorState, editor: PluginFunctions) => ReactNode;
};

/** The editor of a text in the block format. It is there while the text is edited, and hands it over when it goes. */
export function QuorvineEditor(props: QuorvineEditorProps) {
  const { textContent, plugins, filterQuery } = props;
  const latest = useUpdatedRef(props);
  const rootRef = useRef<HTMLDivElement>(null);
  const frameworkRef = useRef<Editor>(null);
  /** What the editor last took from the store or gave to it. */
  const knownContent = useRef(textContent);
  const decorator = useMemo(() => createCompositeDecorator(plugins, { filterQuery }), [plugins, filterQuery]);

  const draft = useDraft(() => {
    const unsaved = session.readUnsaved();
    return unsaved && props.getEdit(unsaved.text, unsaved.before);
  });
  const [{ session, editor, host, submit }] = useState(() => {
    const session = createEditingSession({
      content: fromRawContent(textContent),
      decorator,
      saveContent(content, transactionId) {
        knownContent.current = content;
        latest.current.saveContent(content, transactionId);
        draft.clearIfSaved();
        for (const plugin of plugins) plugin.onSave?.(editor);
      },
      onContentChange(editorState) {
        draft.write();
        for (const plugin of plugins) plugin.onContentChange?.(editorState, editor);
      },
    });
    function submit() {
      const content = toRawContent(session.getEditorState().getCurrentContent());
      if (latest.current.onSubmit?.(content)) session.takeOver(EMPTY_CONTENT);
    }
    const editor: PluginFunctions = {
      getEditorState: session.getEditorState,
      setEditorState: session.setEditorState,
      getProps: () => ({ ...latest.current, saveCurrentContent: session.save, submit }),
    };
    return { session, editor, submit, host: composePlugins(plugins, editor) };
  });
  const editorState = useSyncExternalStore(session.subscribe, session.getEditorState);
  const [, setIsOpen] = useState(false);

  useImperativeHandle(props.editorRef, () => rootRef.current as HTMLDivElement, []);
  useActiveSession(session, submit);
  useMouseUpOutsideWindow(rootRef);

  useLayoutEffect(() => {
    if (!rootRef.current) return;
    const caret = latest.current.takeStartCaret?.();
    frameworkRef.current?.focus();
    session.setEditorState(placeCaret(session.getEditorState(), rootRef.current, caret));
    typeBufferedText(host, editor, rootRef.current);
    // This draws the editor at once, so that it follows the session before the next key, which would undo this text.
    setIsOpen(true);
  }, [session, host, editor, latest]);

  useLayoutEffect(() => {
    const current = session.getEditorState();
    if (current.getDecorator() !== decorator) session.setEditorState(EditorState.set(current, { decorator }));
  }, [session, decorator]);

  // Undo and redo are watched too: a save that is undone in the same turn leaves `textContent` as it was.
  const isUndoingOrRedoing = useAppSelector(selectIsUndoingOrRedoing);
  const followStoredText = useEffectEvent((stored: RawContent, isReplayed: boolean) => {
    if (deepEqual(stored, knownContent.current)) return;
    knownContent.current = stored;
    if (isReplayed) session.takeOver(stored);
    else session.takeIn(stored);
  });
  useLayoutEffect(() => followStoredText(textContent, isUndoingOrRedoing), [textContent, isUndoingOrRedoing]);

  const isSpellChecked = useAppSelector(getSpellCheckStatus);
  const isEmpty = isEmptyEditor(editorState);
  const placeholder = isEmpty ? JSON.stringify(props.placeholder ?? '') : undefined;
  const firstBlock = editorState.getCurrentContent().getFirstBlock();
  const isPostponed = useAppSelector((state) => isElementConversionPostponed(getCurrentlyEditingElement(state)));

  return (
    <>
      <div
        className={classNames(TEXT_ROOT_CLASS, 'Editor', props.className, {
          [`placeholder-${firstBlock.getType()}`]: isEmpty,
          'placeholder-align-center': isEmpty && isCentered(firstBlock),
          editing: props.isEditing,
          postponed: isPostponed,
        })}
        style={{ '--placeholder': placeholder } as CSSProperties}
        ref={rootRef}
      >
        <Editor
          {...host}
          ref={frameworkRef}
          editorState={editorState}
          onChange={session.setEditorState}
          onBlur={(event: SyntheticEvent) => {
            host.onBlur(event);
            session.save();
          }}
          ariaLabel={props.placeholder}
          ariaMultiline
          preserveSelectionOnBlur
          spellCheck={isSpellChecked}
        />
      </div>
      {props.children?.(editorState, editor)}
    </>
  );
}
