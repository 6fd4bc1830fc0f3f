import { selectIsMobileAppMode } from '../../../../platform/platformSelector.ts';
import { useAppSelector } from '../../../../store/storeHooks.ts';

export const QuickNotesEmptyPlaceholder = () =>
  useAppSelector(selectIsMobileAppMode) ? (
    <>
      Notes you add here will be synced to
      <br /> Quorvine on your desktop computer
    </>
  ) : (
    <>
      Anything you add to Quick Notes
      <br /> on your phone will appear here
    </>
  );
