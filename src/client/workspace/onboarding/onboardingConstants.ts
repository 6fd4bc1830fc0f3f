export const ONBOARDING_GOTO_STEP = 'ONBOARDING_GOTO_STEP';
export const ONBOARDING_SET_STEP = 'ONBOARDING_SET_STEP';
export const ONBOARDING_FINISH = 'ONBOARDING_FINISH';
export const ONBOARDING_ADD_LISTENER = 'ONBOARDING_ADD_LISTENER';
export const ONBOARDING_REMOVE_LISTENER = 'ONBOARDING_REMOVE_LISTENER';
export const ONBOARDING_STEP_PASSED = 'ONBOARDING_STEP_PASSED';

/** The id that ends a flow. It names no step, and so leaves none. */
export const FINISH_STEP = 'onboarding-finish';

/** Passed when a template has been copied into a board, or declined. */
export const TEMPLATE_PICKER_STEP = 'template-picker';

export const ANNOUNCE_TABLE_STEP = 'announce-table-1-modal';
