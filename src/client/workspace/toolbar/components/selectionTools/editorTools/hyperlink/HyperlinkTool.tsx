import type { Editor } from '@tiptap/core';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { JsonMarkType } from '#common/documentEditor/jsonContent.ts';
import { toSafeLinkUrl } from '../../../../../../components/documentEditor/linkUrls.ts';
import {
  useActiveTiptapEditorCallback,
  useTiptapActiveEditorSelector,
} from '../../../../../../components/documentEditor/store/tiptapEditorStoreHooks.ts';
import { closePopup, openPopup } from '../../../../../../components/popupPanel/popupActions.ts';
import { popupOpenSelector } from '../../../../../../components/popupPanel/popupOpenSelector.ts';
import { useClosePopupOnUnmount } from '../../../../../../components/popupPanel/useClosePopupOnUnmount.ts';
import { useAppDispatch, useAppSelector } from '../../../../../../store/storeHooks.ts';
import type { ToolViewProps } from '../../../../toolbarTypes.ts';
import { ToolbarPopup } from '../../../toolbarPopup/ToolbarPopup.tsx';
import { RichTextTool } from '../RichTextTool.tsx';
import { HyperlinkPopup, isHyperlinkKey } from './HyperlinkPopup.tsx';

const getCurrentUrl = (editor?: Editor): string => editor?.getAttributes(JsonMarkType.link).href ?? '';
const getCanLink = (editor?: Editor) => editor?.state.selection.empty === false || getCurrentUrl(editor) !== '';

type LinkEdit = { editor: Editor; selection: { from: number; to: number } };

/** Without an address the link stays as it was. The caret goes back to where it stood. */
function finishEdit({ editor, selection }: LinkEdit, url?: string) {
  if (editor.isDestroyed) return;
  if (url === '') editor.commands.unsetLink();
  else if (url) editor.commands.setLink({ href: url });
  editor.chain().unmarkSelection().setTextSelection(selection).run();
  if (editor.isEditable) editor.view.focus();
}

export function HyperlinkTool({ item }: ToolViewProps) {
  const popupId = item.uid;
  const dispatch = useAppDispatch();
  const isOpen = useAppSelector(popupOpenSelector(popupId));
  const isActive = useTiptapActiveEditorSelector(getCurrentUrl) !== '';
  const canLink = useTiptapActiveEditorSelector(getCanLink);
  const [url, setUrl] = useState('');
  const [isRefused, setIsRefused] = useState(false);
  const edit = useRef<LinkEdit>(null);
  useClosePopupOnUnmount(popupId);

  const open = useActiveTiptapEditorCallback((editor) => {
    if (!editor || !getCanLink(editor)) return;
    const { from, to } = editor.state.selection;
    const href = getCurrentUrl(editor);
    edit.current = { editor, selection: { from, to } };
    if (href) editor.commands.extendMarkRange(JsonMarkType.link, { href });
    editor.commands.markSelection('virtual-selection');
    setUrl(href);
    setIsRefused(false);
    dispatch(openPopup(popupId));
  });

  function finish(newUrl?: string) {
    const finished = edit.current;
    edit.current = null;
    if (finished) finishEdit(finished, newUrl);
    dispatch(closePopup(popupId, false));
  }

  function submit(newUrl: string) {
    if (newUrl && !toSafeLinkUrl(newUrl)) setIsRefused(true);
    else finish(newUrl);
  }

  // A press elsewhere closes the popup, and keeps what was typed.
  const keepTyped = useEffectEvent(() => edit.current && finish(url));
  useEffect(() => (isOpen ? () => void keepTyped() : undefined), [isOpen]);

  useEffect(() => {
    function handleKeyDown(event: KeyboardEvent) {
      if (!isHyperlinkKey(event) || !(event.target instanceof HTMLElement && event.target.isContentEditable)) return;
      event.preventDefault();
      open();
    }
    document.addEventListener('keydown', handleKeyDown);
    return () => document.removeEventListener('keydown', handleKeyDown);
  }, [open]);

  return (
    <div id={item.uid}>
      <RichTextTool
        {...{ item, isActive, isOpen }}
        iconName="toolbar-hyperlink"
        disabled={!canLink}
        onClick={isOpen ? () => submit(url) : open}
      />
      <ToolbarPopup
        popupId={popupId}
        buttonSelector={`#${item.uid} .icon`}
        ignoredClicksSelector={`#${item.uid} .Tool`}
      >
        <HyperlinkPopup {...{ url, isRefused }} onChange={setUrl} onSubmit={submit} onCancel={() => finish()} />
      </ToolbarPopup>
    </div>
  );
}
