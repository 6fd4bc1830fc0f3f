import { useMemo, useState } from 'react';

type LoadingState = 'INITIAL' | 'LOADING' | 'SUCCESS';

/** The state of a screen that runs one operation. Spread it into a `LoadingTransitionManager`. */
export function useLoadingTransition() {
  const [loadingState, setLoadingState] = useState<LoadingState>('INITIAL');
  const [loadingTransitionError, setLoadingError] = useState<unknown>(null);

  const handlers = useMemo(
    () => ({
      setInitial: () => setLoadingState('INITIAL'),
      setLoading: () => setLoadingState('LOADING'),
      setSuccess: () => setLoadingState('SUCCESS'),
      setLoadingError,
      clearLoadingError: () => setLoadingError(null),
    }),
    [],
  );

  return {
    ...handlers,
    isLoading: loadingState === 'LOADING',
    isSuccessful: loadingState === 'SUCCESS',
    loadingTransitionError,
  };
}
