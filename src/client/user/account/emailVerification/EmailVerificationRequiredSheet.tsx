import { useSheet } from '../../../mobile/structural/sheet/hooks/useSheet.ts';
import { Sheet } from '../../../mobile/structural/sheet/Sheet.tsx';
import {
  SheetBackdrop,
  SheetContainer,
  SheetContent,
  SheetPage,
} from '../../../mobile/structural/sheet/sheetParts.tsx';
import { SheetType } from '../../../mobile/structural/sheet/sheetTypes.ts';
import { EmailVerificationRequiredContent } from './EmailVerificationRequiredContent.tsx';
import './EmailVerificationModal.scss';

export function EmailVerificationRequiredSheet() {
  const sheet = useSheet(SheetType.EmailVerificationRequired);
  return (
    <Sheet {...sheet} className="EmailVerificationRequiredSheet">
      <SheetBackdrop />
      <SheetContainer>
        <SheetContent>
          <SheetPage className="EmailVerificationModal email-verification-required-content">
            <EmailVerificationRequiredContent close={sheet.dispatchCloseSheet} />
          </SheetPage>
        </SheetContent>
      </SheetContainer>
    </Sheet>
  );
}
