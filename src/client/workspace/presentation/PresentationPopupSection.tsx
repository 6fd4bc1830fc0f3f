import { StyledButton } from '../../components/buttons/StyledButton.tsx';
import { ToggleInput } from '../../components/form/fields/ToggleInput.tsx';
import { useAppDispatch, useAppSelector } from '../../store/storeHooks.ts';
import { startPresentationMode, updatePresentationModeSettings } from './presentationActions.ts';
import { getPresentation } from './presentationSelector.ts';
import './PresentationPopupSection.scss';

const SETTINGS = [
  ['isFocusModeAllowed', 'Click a card to enlarge it'],
  ['hideComments', 'Hide comments'],
  ['disableEditing', 'Prevent editing'],
] as const;

export function PresentationPopupSection() {
  const dispatch = useAppDispatch();
  const presentation = useAppSelector(getPresentation);

  return (
    <section className="PresentationPopupSection" aria-label="Presentation">
      {SETTINGS.map(([key, label]) => (
        <ToggleInput
          key={key}
          label={label}
          active={presentation.get(key)}
          onChange={({ target }) => dispatch(updatePresentationModeSettings({ [key]: target.checked }))}
        />
      ))}
      <StyledButton className="primary full-width" onClick={() => dispatch(startPresentationMode())}>
        Start presenting
      </StyledButton>
    </section>
  );
}
