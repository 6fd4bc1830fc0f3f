import { lazyView } from '../../routing/lazyView.tsx';
import { useSheet } from '../structural/sheet/hooks/useSheet.ts';
import { Sheet } from '../structural/sheet/Sheet.tsx';
import {
  SheetBackdrop,
  SheetCloseButton,
  SheetContainer,
  SheetContent,
  SheetHeader,
  SheetHeading,
} from '../structural/sheet/sheetParts.tsx';
import { SheetType } from '../structural/sheet/sheetTypes.ts';
import './MobileNotificationsSheet.scss';

const NotificationsContent = lazyView(
  async () =>
    (await import('../../workspace/header/workspaceToolsHeader/notifications/popup/NotificationsContent.tsx'))
      .NotificationsContent,
);

const SNAP_POINTS = [0.5, 1];

export const MobileNotificationsSheet = () => (
  <Sheet
    {...useSheet(SheetType.Notifications)}
    className="MobileNotificationsSheet"
    snapPoints={SNAP_POINTS}
    defaultSnapPoint={1}
  >
    <SheetBackdrop />
    <SheetContainer>
      <SheetHeader>
        <SheetHeading>Notifications</SheetHeading>
        <SheetCloseButton />
      </SheetHeader>
      <SheetContent className="MobileNotificationsList">
        <NotificationsContent />
      </SheetContent>
    </SheetContainer>
  </Sheet>
);
