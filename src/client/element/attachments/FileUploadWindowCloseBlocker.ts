import { useEffect } from 'react';
import { electronClearCloseMessage, electronSetCloseMessage } from '#common/electron/electronActions.ts';
import { isDesktopApp } from '../../platform/platformDetailsUtils.ts';
import { platformSingleton } from '../../platform/platformSingleton.ts';
import { useAppDispatch } from '../../store/storeHooks.ts';

const CLOSE_MESSAGE = { title: 'In-progress uploads', message: 'In-progress uploads will be lost if you quit' };

function askBeforeLeaving(event: BeforeUnloadEvent) {
  event.preventDefault();
  event.returnValue = 'In-progress uploads will be lost if you close this tab';
}

/** While it is mounted, closing the tab or the desktop window asks first. */
export function FileUploadWindowCloseBlocker() {
  const dispatch = useAppDispatch();

  useEffect(() => {
    const isDesktop = isDesktopApp(platformSingleton);
    window.addEventListener('beforeunload', askBeforeLeaving);
    if (isDesktop) dispatch(electronSetCloseMessage(CLOSE_MESSAGE));
    return () => {
      window.removeEventListener('beforeunload', askBeforeLeaving);
      if (isDesktop) dispatch(electronClearCloseMessage());
    };
  }, [dispatch]);

  return null;
}
