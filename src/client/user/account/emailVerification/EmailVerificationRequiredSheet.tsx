import { useSheet } from '#client/mobile/structural/sheet/hooks/useSheet.ts';
import { Sheet } from '#client/mobile/structural/sheet/Sheet.tsx';
import { SheetBackdrop, SheetContainer, SheetContent, SheetPage } from '#client/mobile/structural/sheet/sheetParts.tsx';
import { SheetType } from '#client/mobile/structural/sheet/sheetTypes.ts';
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
