import { lazyView } from '../../routing/lazyView.tsx';
import { HeadedSheet } from '../structural/sheet/HeadedSheet.tsx';
import { useSheet } from '../structural/sheet/hooks/useSheet.ts';
import { SheetType } from '../structural/sheet/sheetTypes.ts';
import './MobilePresentationSheet.scss';

const PresentationPopupSection = lazyView(
  () => import('../../workspace/presentation/PresentationPopupSection.tsx'),
  'PresentationPopupSection',
);

export function MobilePresentationSheet() {
  const sheet = useSheet(SheetType.Presentation);
  return (
    <HeadedSheet {...sheet} heading="Present this board" contentClassName="MobilePresentation">
      <PresentationPopupSection onStart={sheet.dispatchCloseSheet} />
    </HeadedSheet>
  );
}
