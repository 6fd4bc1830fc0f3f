import { withElementViews } from '../../element/withElementViews.ts';
import { lazyView } from '../../routing/lazyView.tsx';
import { HeadedSheet } from '../structural/sheet/HeadedSheet.tsx';
import { useSheet } from '../structural/sheet/hooks/useSheet.ts';
import { SheetType } from '../structural/sheet/sheetTypes.ts';
import './MobileTrashSheet.scss';

const TrashPopupContent = lazyView(
  () => withElementViews(import('../../workspace/toolbar/trash/popup/TrashPopup.tsx')),
  'TrashPopupContent',
);

export const MobileTrashSheet = ({ currentBoardId }: { currentBoardId: string }) => (
  <HeadedSheet {...useSheet(SheetType.Trash)} defaultSnapPoint={1} heading="Trash" contentClassName="MobileTrash">
    <TrashPopupContent currentBoardId={currentBoardId} />
  </HeadedSheet>
);
