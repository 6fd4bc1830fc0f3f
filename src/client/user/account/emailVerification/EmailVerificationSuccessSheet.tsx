import { useSheet } from '#client/mobile/structural/sheet/hooks/useSheet.ts';
import { Sheet } from '#client/mobile/structural/sheet/Sheet.tsx';
import { SheetContainer, SheetContent, SheetPage } from '#client/mobile/structural/sheet/sheetParts.tsx';
import { SheetType } from '#client/mobile/structural/sheet/sheetTypes.ts';
import { EmailVerificationSuccessContent } from './EmailVerificationSuccessContent.tsx';

export const EmailVerificationSuccessSheet = () => (
  <Sheet
    {...useSheet(SheetType.EmailVerificationSuccess)}
    className="EmailVerificationSuccessSheet"
    openByDefault
    preventDismiss
    defaultSnapPoint={1}
  >
    <SheetContainer>
      <SheetContent>
        <SheetPage className="EmailVerificationModal EmailVerificationSuccessModal email-verification-success-content">
          <EmailVerificationSuccessContent />
        </SheetPage>
      </SheetContent>
    </SheetContainer>
  </Sheet>
);
