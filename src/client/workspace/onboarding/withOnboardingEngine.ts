import { loadOnceServed } from '../../routing/loadOnceServed.ts';

type Engine = typeof import('./onboardingEngine.ts');

/** Loads the steps, and runs after the dispatch in progress. After a failed load the next call tries again. */
export const withOnboardingEngine = (run: (engine: Engine) => void) =>
  void loadOnceServed(() => import('./onboardingEngine.ts')).then(run, (error) =>
    console.error('Unable to load the onboarding', error),
  );
