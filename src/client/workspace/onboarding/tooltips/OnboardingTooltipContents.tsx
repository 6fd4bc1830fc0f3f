import { useEffect } from 'react';
import { StyledButton } from '#client/components/buttons/StyledButton.tsx';
import { getElement, getElements } from '#client/element/selectors/elementSelector.ts';
import { getPlatformFeaturesSelector } from '#client/platform/platformSelector.ts';
import { useAppDispatch, useAppSelector } from '#client/store/storeHooks.ts';
import type { RootState } from '#client/store/storeTypes.ts';
import {
  fetchCurrentUserMostReleventSegment,
  getCurrentUserReleventSegmentData,
} from '#client/user/account/onboarding/segmentPicker/segmentService.ts';
import { getUsers } from '#client/user/usersSelector.ts';
import { ignoreFetchFailure } from '#client/utils/services/http/asyncResource/asyncResource.ts';
import { getLinkTo, getModifiedBy } from '#common/elements/utils/elementPropertyUtils.ts';
import { isAlias } from '#common/elements/utils/elementTypeUtils.ts';
import { getGivenName } from '#common/users/utils/userPropertyUtils.ts';
import { onboardingGotoStep } from '../onboardingActions.ts';
import { findMostRecent } from '../steps/onboardingStepsUtils.ts';

const NO_BREAK_SPACE = '\u00a0';

type ContentProps = {
  message: string;
  hint?: string;
  /** Adds a button that leads there. */
  gotoStep?: string;
};

export function OnboardingTooltipContent({ message, hint, gotoStep }: ContentProps) {
  const dispatch = useAppDispatch();
  return (
    <>
      <p className="primary-text">{message}</p>
      {hint && <p className="secondary-text">{hint}</p>}
      {gotoStep && (
        <div className="footer">
          <StyledButton onClick={() => dispatch(onboardingGotoStep(gotoStep))}>OK, got it</StyledButton>
        </div>
      )}
    </>
  );
}

/** The hint speaks of the board's picture: on its name, a double click starts to rename it. */
const getOpeningHint = (state: RootState) =>
  `${getPlatformFeaturesSelector(state).supportsMouse ? 'Double click' : 'Double tap'} its picture to open it.`;

export const OnboardingTooltipContentOpenBoard = () => (
  <OnboardingTooltipContent message="Now let's look inside" hint={useAppSelector(getOpeningHint)} />
);

function sharingUserNameSelector(state: RootState) {
  const board = getElement(getElements(state), getLinkTo(findMostRecent(isAlias, state)));
  return getGivenName(getUsers(state).get(getModifiedBy(board) ?? ''));
}

export function OnboardingTooltipContentSharedBoard() {
  const name = useAppSelector(sharingUserNameSelector);
  const message = `Here's the board ${name ? `${name} ` : ''}shared with you.`;
  return <OnboardingTooltipContent message={message} hint={useAppSelector(getOpeningHint)} />;
}

export function OnboardingTooltipContentSuggestBoardNames() {
  const dispatch = useAppDispatch();
  const titles = useAppSelector(getCurrentUserReleventSegmentData)?.suggestedBoardTitles ?? [];
  const suggestions = titles.slice(0, 2).map((title) => `"${title}"`);

  useEffect(() => {
    dispatch(fetchCurrentUserMostReleventSegment()).catch(ignoreFetchFailure);
  }, [dispatch]);

  // The blank line keeps the tip from growing when the suggestions arrive.
  const hint = suggestions.length > 0 ? `E.g. ${suggestions.join(' or ')}` : NO_BREAK_SPACE;
  return <OnboardingTooltipContent message="Give it a name, then press Enter" hint={hint} />;
}
