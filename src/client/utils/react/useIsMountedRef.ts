/*
 * A ref that late callbacks can check, true from the mount effect until unmounting.
 */
import { useEffect, useRef } from 'react';

export function useIsMountedRef() {
  const isMounted = useRef(false);
  useEffect(() => {
    isMounted.current = true;
    return () => {
      isMounted.current = false;
    };
  }, []);
  return isMounted;
}
