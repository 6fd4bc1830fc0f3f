import { useId } from 'react';
import { StyledButton } from '../../components/buttons/StyledButton.tsx';
import { ToggleInput } from '../../components/form/fields/ToggleInput.tsx';
import { platformSingleton } from '../../platform/platformSingleton.ts';
import { useAppDispatch, useAppSelector } from '../../store/storeHooks.ts';
import { startPresentationMode, updatePresentationModeSettings } from './presentationActions.ts';
import { getPresentation } from './presentationSelector.ts';
import './PresentationPopupSection.scss';

const SETTINGS = [
  ['isFocusModeAllowed', `${platformSingleton.features.supportsMouse ? 'Click' : 'Tap'} a card to enlarge it`],
  ['hideComments', 'Hide comments'],
  ['disableEditing', 'Prevent editing'],
] as const;

export function PresentationPopupSection({ onStart }: { onStart?: () => void }) {
  const dispatch = useAppDispatch();
  const presentation = useAppSelector(getPresentation);
  const headingId = useId();

  function start() {
    onStart?.();
    dispatch(startPresentationMode());
  }

  return (
    <section className="PresentationPopupSection" aria-labelledby={headingId}>
      <h2 id={headingId}>While presenting</h2>
      {SETTINGS.map(([key, label]) => (
        <ToggleInput
          key={key}
          label={label}
          active={presentation.get(key)}
          onChange={({ target }) => dispatch(updatePresentationModeSettings({ [key]: target.checked }))}
        />
      ))}
      <StyledButton className="primary full-width" onClick={start}>
        Start presenting
      </StyledButton>
    </section>
  );
}
