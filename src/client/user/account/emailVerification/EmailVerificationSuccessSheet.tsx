import { useSheet } from '../../../mobile/structural/sheet/hooks/useSheet.ts';
import { Sheet } from '../../../mobile/structural/sheet/Sheet.tsx';
import { SheetContainer, SheetContent, SheetPage } from '../../../mobile/structural/sheet/sheetParts.tsx';
import { SheetType } from '../../../mobile/structural/sheet/sheetTypes.ts';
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
