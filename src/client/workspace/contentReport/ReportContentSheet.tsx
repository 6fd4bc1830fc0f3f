import { useSheet } from '../../mobile/structural/sheet/hooks/useSheet.ts';
import { Sheet } from '../../mobile/structural/sheet/Sheet.tsx';
import { SheetBackdrop, SheetContainer, SheetContent, SheetPage } from '../../mobile/structural/sheet/sheetParts.tsx';
import { SheetType } from '../../mobile/structural/sheet/sheetTypes.ts';
import { lazyView } from '../../routing/lazyView.tsx';

const ReportContentForm = lazyView(() => import('./ReportContentForm.tsx'), 'ReportContentForm');

/** The height to which the sheet rises for the keyboard. */
const SNAP_POINTS = [1];

export function ReportContentSheet({ boardId }: { boardId: string }) {
  const sheet = useSheet(SheetType.ReportContent);
  return (
    <Sheet {...sheet} className="ReportContentSheet" snapPoints={SNAP_POINTS}>
      <SheetBackdrop />
      <SheetContainer>
        <SheetContent>
          <SheetPage>
            <ReportContentForm boardId={boardId} close={sheet.dispatchCloseSheet} />
          </SheetPage>
        </SheetContent>
      </SheetContainer>
    </Sheet>
  );
}
