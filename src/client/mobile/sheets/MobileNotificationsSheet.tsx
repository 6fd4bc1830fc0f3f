import { lazyView } from '../../routing/lazyView.tsx';
import { HeadedSheet } from '../structural/sheet/HeadedSheet.tsx';
import { useSheet } from '../structural/sheet/hooks/useSheet.ts';
import { SheetType } from '../structural/sheet/sheetTypes.ts';
import './MobileNotificationsSheet.scss';

const NotificationsContent = lazyView(
  () => import('../../workspace/header/workspaceToolsHeader/notifications/popup/NotificationsContent.tsx'),
  'NotificationsContent',
);

const SNAP_POINTS = [0.5, 1];

export const MobileNotificationsSheet = () => (
  <HeadedSheet
    {...useSheet(SheetType.Notifications)}
    className="MobileNotificationsSheet"
    snapPoints={SNAP_POINTS}
    defaultSnapPoint={1}
    heading="Notifications"
    contentClassName="MobileNotificationsList"
  >
    <NotificationsContent />
  </HeadedSheet>
);
