import { selectIsMobileAppMode } from '#client/platform/platformSelector.ts';
import { lazyView } from '#client/routing/lazyView.tsx';
import { useAppSelector } from '#client/store/storeHooks.ts';
import { currentUserUsedPlatforms } from '#client/user/currentUserSelector.ts';
import { isApplicationPlatformMobile } from '#common/platform/applicationPlatformUtils.ts';

const QuickNotesDownloadMobileAppPlaceholder = lazyView(
  () => import('./QuickNotesDownloadMobileAppPlaceholder.tsx'),
  'QuickNotesDownloadMobileAppPlaceholder',
);

export function QuickNotesEmptyPlaceholder() {
  const isMobile = useAppSelector(selectIsMobileAppMode);
  const hasUsedPhone = useAppSelector((state) => currentUserUsedPlatforms(state).some(isApplicationPlatformMobile));

  if (isMobile) {
    return (
      <>
        Notes you add here will be synced to
        <br /> Quorvine on your desktop computer
      </>
    );
  }
  if (!hasUsedPhone) return <QuickNotesDownloadMobileAppPlaceholder />;
  return (
    <>
      Anything you add to Quick Notes
      <br /> on your phone will appear here
    </>
  );
}
