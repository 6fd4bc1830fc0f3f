import { ONBOARDING_EDUCATION_ALL, ONBOARDING_EDUCATION_CODES } from '#common/users/userEducationConstants.ts';
import { hasSeen, markAsSeen, markAsUnseen } from '#common/users/userEducationUtil.ts';
import { StyledButton } from '../../../components/buttons/StyledButton.tsx';
import { ToggleInput } from '../../../components/form/fields/ToggleInput.tsx';
import { useAppDispatch, useAppSelector } from '../../../store/storeHooks.ts';
import { updateCurrentUser } from '../../../user/currentUserActions.ts';
import { getCurrentUserEducation } from '../../../user/currentUserSelector.ts';
import { DebugSection } from '../debugInputs.tsx';

function UserEducation() {
  const dispatch = useAppDispatch();
  const mask = useAppSelector(getCurrentUserEducation);
  const save = (education: number) => dispatch(updateCurrentUser({ changes: { education } }));

  return (
    <DebugSection title="User education">
      {Object.entries(ONBOARDING_EDUCATION_CODES).map(([name, code]) => (
        <ToggleInput
          key={name}
          label={name}
          active={hasSeen(mask, code)}
          onChange={({ target }) => save(target.checked ? markAsSeen(mask, code) : markAsUnseen(mask, code))}
        />
      ))}
      <div className="button-row">
        <span>All</span>
        <StyledButton className="thin" onClick={() => save(ONBOARDING_EDUCATION_ALL)}>
          Mark as seen
        </StyledButton>
        <StyledButton className="thin" onClick={() => save(0)}>
          Mark as unseen
        </StyledButton>
      </div>
    </DebugSection>
  );
}

export function OnboardingDebugToolPopup() {
  const dispatch = useAppDispatch();
  const resetSegments = () => dispatch(updateCurrentUser({ changes: { userSegment: null, segments: [] } }));

  return (
    <>
      <UserEducation />
      <DebugSection title="Other settings">
        <div className="button-row">
          <span>User segments</span>
          <StyledButton className="thin" onClick={resetSegments}>
            Reset
          </StyledButton>
        </div>
      </DebugSection>
    </>
  );
}
