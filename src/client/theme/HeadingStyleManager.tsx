import { useLayoutEffect } from 'react';
import { useAppSelector } from '../store/storeHooks.ts';
import { makeGetCurrentUserSetting } from '../user/currentUserSelector.ts';

const SANS_SERIF_CLASS = 'sans-serif-headings';

const isSerifHeadingsDisabled = makeGetCurrentUserSetting('disableSerifHeadings');

export function HeadingStyleManager() {
  const isSansSerif = useAppSelector(isSerifHeadingsDisabled);

  useLayoutEffect(() => {
    if (!isSansSerif) return;
    document.body.classList.add(SANS_SERIF_CLASS);
    return () => document.body.classList.remove(SANS_SERIF_CLASS);
  }, [isSansSerif]);

  return null;
}
