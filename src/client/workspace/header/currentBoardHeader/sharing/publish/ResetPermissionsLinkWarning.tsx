import { useState } from 'react';
import { StyledButton } from '#client/components/buttons/StyledButton.tsx';
import { PrimaryErrorMessage } from '#client/components/form/FormPrimaryMessage.tsx';
import { describeSharingFailure } from '../sharingService.ts';

type WarningProps = { onConfirm: () => Promise<void>; onCancel: () => void };

export function ResetPermissionsLinkWarning({ onConfirm, onCancel }: WarningProps) {
  const [isBusy, setIsBusy] = useState(false);
  const [failure, setFailure] = useState<string>();

  async function confirm() {
    setIsBusy(true);
    await onConfirm().catch((error) => setFailure(describeSharingFailure(error)));
    setIsBusy(false);
  }

  return (
    <div className="ResetPermissionsLinkWarning">
      <h3>Warning</h3>
      <p>
        Resetting this link will prevent users with the existing link from accessing the board until you share the link
        with them again.
      </p>
      <PrimaryErrorMessage show={Boolean(failure)} message={failure} />
      <div className="answers">
        <StyledButton className="secondary thin" autoFocus onClick={onCancel}>
          Cancel
        </StyledButton>
        <StyledButton className="primary thin" busy={isBusy} disabled={isBusy} onClick={confirm}>
          Reset the link
        </StyledButton>
      </div>
    </div>
  );
}
