import { type RefObject, useEffect } from 'react';
import { AppStoreMetaLink } from '../../hybridApp/AppStoreMetaLink.tsx';
import { getNativePlugin } from '../../platform/nativePlugins.ts';
import { isPlatformIos } from '../../platform/platformDetailsUtils.ts';
import { selectIsDesktopAppMode } from '../../platform/platformSelector.ts';
import { platformSingleton } from '../../platform/platformSingleton.ts';
import { useAppSelector } from '../../store/storeHooks.ts';
import { announceBrowserKeyboard, followKeyboardHeight } from '../../utils/keyboard/virtualKeyboardEvents.ts';
import { blockPageZoom } from './pageZoom.ts';
import { useAndroidPreventContextMenuEvent } from './useAndroidPreventContextMenuEvent.ts';
import { useContextMenuGestureRecognizer } from './useContextMenuGestureRecognizer.ts';

type WorkspaceRef = { workspaceRef: RefObject<HTMLElement | null> };

/** Safari zooms the whole page on a pinch, whatever `touch-action` says. */
function blockPinch(event: Event) {
  if (!('scale' in event) || event.scale === 1) return;
  event.preventDefault();
  event.stopPropagation();
}

/** Safari also zooms in on any text of less than 16 pixels that takes the focus, and does not zoom out again. */
function blockFocusZoom(signal: AbortSignal) {
  const meta = document.querySelector<HTMLMetaElement>('meta[name="viewport"]');
  if (!meta || !isPlatformIos(platformSingleton)) return;
  const { content } = meta;
  meta.content = `${content}, maximum-scale=1`;
  signal.addEventListener('abort', () => (meta.content = content));
}

function TwoFingerContextMenu({ workspaceRef }: WorkspaceRef) {
  useContextMenuGestureRecognizer(workspaceRef);
  return null;
}

/** What a board needs on a touch screen, in either layout. */
export function TouchManager({ workspaceRef, currentBoardId }: WorkspaceRef & { currentBoardId: string }) {
  const isDesktopLayout = useAppSelector(selectIsDesktopAppMode);
  useAndroidPreventContextMenuEvent(workspaceRef);

  useEffect(() => {
    const listening = new AbortController();
    const { signal } = listening;
    document.addEventListener('gesturestart', blockPinch, { signal });
    blockPageZoom(signal);
    blockFocusZoom(signal);
    followKeyboardHeight(signal);
    if (!getNativePlugin('Keyboard')) announceBrowserKeyboard(signal);
    return () => listening.abort();
  }, []);

  return (
    <>
      {isDesktopLayout && <TwoFingerContextMenu workspaceRef={workspaceRef} />}
      <AppStoreMetaLink currentBoardId={currentBoardId} />
    </>
  );
}
