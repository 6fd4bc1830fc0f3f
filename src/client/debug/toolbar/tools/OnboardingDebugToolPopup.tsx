/*
 * Lets onboarding be replayed and the current user's record of it be edited. Starting a flow or
 * clearing the state changes the stored progress and then loads the page anew, whereas education
 * flags and segments are saved by updates of the current user, without a reload. The current step
 * is only displayed.
 */
import { useState } from 'react';
import { StyledButton } from '#client/components/buttons/StyledButton.tsx';
import { SimpleSelectInput } from '#client/components/form/fields/SimpleSelectInput.tsx';
import { ToggleInput } from '#client/components/form/fields/ToggleInput.tsx';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import { updateCurrentUser } from '#client/user/currentUserActions.ts';
import { getCurrentUserEducation } from '#client/user/currentUserSelector.ts';
import {
  clearOnboardingProgressStep,
  setOnboardingProgressStep,
} from '#client/workspace/onboarding/onboardingProgressService.ts';
import { getCurrentOnboardingStep } from '#client/workspace/onboarding/onboardingSelector.ts';
import {
  DEFAULT_USER_ONBOARDING,
  HAS_SEGMENT_USER_ONBOARDING,
  INVITED_USER_ONBOARDING,
  MOBILE_USER_ONBOARDING,
  ONBOARDING_EDUCATION_ALL,
  ONBOARDING_EDUCATION_CODES,
  PUBLIC_EDIT_REGISTRATION_ONBOARDING,
  PUBLISH_FEEDBACK_REGISTRATION_ONBOARDING,
} from '#common/users/userEducationConstants.ts';
import { hasSeen, markAsSeen, markAsUnseen } from '#common/users/userEducationUtil.ts';
import { DebugJson, DebugSection } from '../debugInputs.tsx';

/**
 * The id is the value of the option and also what gets stored as the step when the flow starts.
 */
const ONBOARDING_FLOW_LIST = [
  { id: DEFAULT_USER_ONBOARDING, name: 'Default' },
  { id: HAS_SEGMENT_USER_ONBOARDING, name: 'Default (no segment picker)' },
  { id: INVITED_USER_ONBOARDING, name: 'Invited to a board' },
  { id: MOBILE_USER_ONBOARDING, name: 'Mobile (Quorvine)' },
  { id: PUBLIC_EDIT_REGISTRATION_ONBOARDING, name: 'Registered via public board (editable)' },
  { id: PUBLISH_FEEDBACK_REGISTRATION_ONBOARDING, name: 'Registered via public board (comment only)' },
];

/** Onboarding reads its stored progress when the page starts. */
function restartAt(step?: string) {
  // The progress has to be stored or cleared before the navigation, as the new page reads it on
  // start. The Clear button calls this through an arrow function, because a click event handed
  // over as the step would be stored as one.
  if (step) setOnboardingProgressStep(step);
  else clearOnboardingProgressStep();
  // This leaves the page instead of changing a route within the app, so the start-up code runs
  // again and state held only in memory is lost.
  window.location.assign('/');
}

function FlowStarter() {
  // Choosing a flow changes nothing but this local value until the button is pressed.
  const [flowId, setFlowId] = useState(DEFAULT_USER_ONBOARDING);

  return (
    <div className="button-row">
      <SimpleSelectInput
        aria-label="Onboarding flow"
        options={ONBOARDING_FLOW_LIST}
        value={flowId}
        onChange={({ target }) => setFlowId(target.value)}
      />
      <StyledButton className="thin" onClick={() => restartAt(flowId)}>
        Start flow
      </StyledButton>
    </div>
  );
}

/**
 * All flags live in one number, and the buttons for all of them save either the full constant or
 * 0.
 */
function UserEducation() {
  const dispatch = useAppDispatch();
  const mask = useAppSelector(getCurrentUserEducation);
  // Each save replaces the whole number, so a toggle has to start from the mask in the store;
  // starting from 0 would lose the flags of the other steps.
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
  // A null step is turned into undefined for the view below, which then stays empty instead of
  // showing the word null.
  const step = useAppSelector(getCurrentOnboardingStep);
  // Both fields go in one update, so that the single segment and the list are not left at odds.
  const resetSegments = () => dispatch(updateCurrentUser({ changes: { userSegment: null, segments: [] } }));

  return (
    <>
      <FlowStarter />
      <DebugSection title="Current onboarding step">
        <DebugJson label="Current onboarding step" value={step ?? undefined} />
      </DebugSection>
      <UserEducation />
      <DebugSection title="Other settings">
        <div className="button-row">
          <span>User segments</span>
          <StyledButton className="thin" onClick={resetSegments}>
            Reset
          </StyledButton>
        </div>
        <div className="button-row">
          <span>Clear onboarding state</span>
          <StyledButton className="thin" onClick={() => restartAt()}>
            Clear
          </StyledButton>
        </div>
      </DebugSection>
    </>
  );
}
