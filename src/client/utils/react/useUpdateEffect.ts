import { type DependencyList, type EffectCallback, useEffect, useLayoutEffect, useRef } from 'react';

function skipMount(useAnyEffect: typeof useEffect) {
  return function useEffectAfterMount(effect: EffectCallback, dependencies?: DependencyList) {
    const hasMounted = useRef(false);
    useAnyEffect(() => (hasMounted.current ? effect() : undefined), dependencies);
    // The flag is reset on the way out, so that the trial mount of strict mode does not count.
    useAnyEffect(() => {
      hasMounted.current = true;
      return () => {
        hasMounted.current = false;
      };
    }, []);
  };
}

export const useUpdateEffect = skipMount(useEffect);
export const useUpdateLayoutEffect = skipMount(useLayoutEffect);
