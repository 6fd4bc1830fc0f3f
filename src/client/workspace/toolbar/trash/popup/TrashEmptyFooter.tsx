import { useState } from 'react';
import { StyledButton } from '#client/components/buttons/StyledButton.tsx';
import { Spinner } from '#client/components/loaders/Spinner.tsx';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import type { RootState } from '#client/store/storeTypes.ts';
import { selectHasSocketLostConnection } from '#client/utils/socket/socketConnectionSelector.ts';
import { formatNameList } from '#common/utils/stringUtil.ts';
import { emptyTrash, fetchShortcutTargetTitles } from '../store/trashActions.ts';
import { getIsClearingTrash, getTrashEntries, getTrashResource } from '../store/trashSelector.ts';
import { TRASH_TABS } from '../trashConstants.ts';

const canEmptyTrash = (state: RootState) =>
  Boolean(getTrashResource(state, TRASH_TABS.PERSONAL)?.fetched) &&
  getTrashEntries(state, TRASH_TABS.PERSONAL).length > 0;

export function TrashEmptyFooter() {
  const dispatch = useAppDispatch();
  const isClearing = useAppSelector(getIsClearingTrash);
  const canEmpty = useAppSelector(canEmptyTrash);
  const isOffline = useAppSelector(selectHasSocketLostConnection);
  const [step, setStep] = useState<'offer' | 'confirm' | 'failed'>('offer');
  const [targetTitles, setTargetTitles] = useState<string[]>();

  async function handleOffer() {
    setStep('confirm');
    setTargetTitles(undefined);
    try {
      setTargetTitles(await dispatch(fetchShortcutTargetTitles()));
    } catch {
      setStep((current) => (current === 'confirm' ? 'failed' : current));
    }
  }

  async function handleContinue() {
    setStep('offer');
    if (!(await dispatch(emptyTrash()))) setStep('failed');
  }

  if (isClearing) {
    return (
      <footer className="TrashEmptyFooter clearing-trash-overlay">
        <Spinner />
      </footer>
    );
  }
  if (!canEmpty) return null;

  if (step === 'confirm') {
    return (
      <footer className="TrashEmptyFooter" role="alert">
        <h3>Are you sure?</h3>
        <p>This will permanently delete all boards and cards in the trash.</p>
        {!!targetTitles?.length && (
          <p className="shortcut-targets">
            Shortcuts still lead to <b>{formatNameList(targetTitles)}</b>.
          </p>
        )}
        <div className="buttons">
          <StyledButton
            className="affirmative-button danger"
            disabled={isOffline || !targetTitles}
            onClick={handleContinue}
          >
            Continue
          </StyledButton>
          <StyledButton autoFocus onClick={() => setStep('offer')}>
            Cancel
          </StyledButton>
        </div>
      </footer>
    );
  }

  return (
    <footer className="TrashEmptyFooter">
      {step === 'failed' && <p role="alert">The trash could not be emptied.</p>}
      <StyledButton className="empty-trash-button secondary" disabled={isOffline} onClick={handleOffer}>
        Empty trash
      </StyledButton>
    </footer>
  );
}
