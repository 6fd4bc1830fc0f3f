import type { MaybeElement } from '#common/elements/elementModel.ts';
import { getCreatedTime, getCreationPlatform } from '#common/elements/utils/elementPropertyUtils.ts';
import { isApplicationPlatformMobile } from '#common/platform/applicationPlatformUtils.ts';
import { selectIsMobileAppMode } from '../../platform/platformSelector.ts';
import { useAppSelector } from '../../store/storeHooks.ts';
import { getLastCheckedQuickNotes } from '../../user/currentUserSelector.ts';
import { ActivityDot } from './ActivityDot.tsx';

/** Marks a quick note that was made on a phone since the user last looked at the quick notes. */
export function QuickNotesActivityIndicator({ element }: { element: MaybeElement }) {
  const isMobileLayout = useAppSelector(selectIsMobileAppMode);
  const lastChecked = useAppSelector(getLastCheckedQuickNotes) ?? 0;

  if (isMobileLayout || !isApplicationPlatformMobile(getCreationPlatform(element))) return null;
  return (getCreatedTime(element) ?? 0) >= lastChecked && <ActivityDot />;
}
