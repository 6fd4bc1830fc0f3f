import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { toSafeLinkUrl } from '#client/components/documentEditor/linkUrls.ts';
import { closePopup, openPopup } from '#client/components/popupPanel/popupActions.ts';
import { popupOpenSelector } from '#client/components/popupPanel/popupOpenSelector.ts';
import { useClosePopupOnUnmount } from '#client/components/popupPanel/useClosePopupOnUnmount.ts';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import { ToolbarPopup } from '#client/workspace/toolbar/components/toolbarPopup/ToolbarPopup.tsx';
import type { ToolViewProps } from '#client/workspace/toolbar/toolbarTypes.ts';
import type { FinishLinkEdit, TextFormatter } from '../formatters/textFormatter.ts';
import { useFormatterCallback, useFormatterTest } from '../formatters/useTextFormatter.ts';
import { RichTextTool } from '../RichTextTool.tsx';
import { HyperlinkPopup, isHyperlinkKey } from './HyperlinkPopup.tsx';

const hasLink = (formatter: TextFormatter) => formatter.getLinkUrl() !== '';
const getCanLink = (formatter: TextFormatter) => formatter.hasRange() || hasLink(formatter);
const isAcceptable = (url: string) => !url || Boolean(toSafeLinkUrl(url));

export function HyperlinkTool({ item }: Pick<ToolViewProps, 'item'>) {
  const popupId = item.uid;
  const dispatch = useAppDispatch();
  const isOpen = useAppSelector(popupOpenSelector(popupId));
  const isActive = useFormatterTest(hasLink);
  const canLink = useFormatterTest(getCanLink);
  const [url, setUrl] = useState('');
  const [isRefused, setIsRefused] = useState(false);
  const edit = useRef<FinishLinkEdit>(null);
  useClosePopupOnUnmount(popupId);

  const open = useFormatterCallback((formatter) => {
    if (!getCanLink(formatter)) return;
    setUrl(formatter.getLinkUrl());
    edit.current = formatter.startLinkEdit();
    setIsRefused(false);
    dispatch(openPopup(popupId));
  });

  function finish(newUrl?: string) {
    const finishEdit = edit.current;
    edit.current = null;
    finishEdit?.(newUrl);
    dispatch(closePopup(popupId, false));
  }

  function submit(newUrl: string) {
    if (isAcceptable(newUrl)) finish(newUrl);
    else setIsRefused(true);
  }

  // A press elsewhere closes the popup, and keeps what was typed, if that can be a link.
  const keepTyped = useEffectEvent(() => edit.current && finish(isAcceptable(url) ? url : undefined));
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
    <div id={item.uid} className="HyperLinkRichTextToolContainer">
      <RichTextTool
        className="link"
        {...{ item, isActive, isOpen }}
        iconName="toolbar-hyperlink"
        disabled={!canLink}
        onClick={isOpen ? () => submit(url) : open}
      />
      <ToolbarPopup
        popupId={popupId}
        className="hyperlink-popup"
        buttonSelector={`#${item.uid} .icon`}
        ignoredClicksSelector={`#${item.uid} .Tool`}
      >
        <HyperlinkPopup {...{ url, isRefused }} onChange={setUrl} onSubmit={submit} onCancel={() => finish()} />
      </ToolbarPopup>
    </div>
  );
}
