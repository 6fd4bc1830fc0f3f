import { modalOpened } from '#client/components/modal/modalActions.ts';
import { MODAL_CLOSE, ModalName } from '#client/components/modal/modalConstants.ts';
import { ANNOUNCE_TABLE_STEP, FINISH_STEP } from '../onboardingConstants.ts';
import type { OnboardingStepDefinition } from '../onboardingTypes.ts';
import { isUserInitiatedAction } from './onboardingStepsUtils.ts';

const POINT_AT_TABLE_TOOL = 'announce-table-2-arrow';

export const ONBOARDING_STEPS_FEATURE_ANNOUNCEMENTS: OnboardingStepDefinition[] = [
  {
    id: ANNOUNCE_TABLE_STEP,
    dispatch: () => modalOpened(ModalName.TABLE_ANNOUNCEMENT),
    nextStep: ({ type }) => type === MODAL_CLOSE && POINT_AT_TABLE_TOOL,
  },
  {
    id: POINT_AT_TABLE_TOOL,
    arrow: {
      selector: '.element-tool-table',
      fallbackSelector: '.MoreTool .Icon',
      position: 'right',
      animate: true,
      delay: 800,
    },
    nextStep: (action) => isUserInitiatedAction(action) && FINISH_STEP,
  },
];
