import { SheetType } from '../../mobile/structural/sheet/sheetTypes.ts';
import type { ErrorNoticeViewProps } from './DesktopErrorModal.tsx';
import { ErrorSheet } from './ErrorSheet.tsx';

export function MobileErrorSheet({ errorNoticeContent, errorNoticeData, close }: ErrorNoticeViewProps) {
  if (!errorNoticeContent) return null;
  const { component: Content } = errorNoticeContent;
  return (
    <ErrorSheet
      sheetId={SheetType.Error}
      className="MobileErrorSheet"
      contentClassName="mobile-error-sheet-container"
      close={close}
    >
      <Content {...errorNoticeData} close={close} />
    </ErrorSheet>
  );
}
