import { useCallback, useEffect, useReducer, useState } from 'react';
import { localStorageService, trySetLocalStorageItem } from './localStorage.ts';

type TransformFn<T> = (text: string) => T;

function readStoredValue<T>(key: string, initialValue: T, transformFn: TransformFn<T>): T {
  try {
    const text = localStorageService.getItem(key);
    return text ? transformFn(text) : initialValue;
  } catch {
    return initialValue;
  }
}

const isUpdater = <T>(update: T | ((value: T) => T)): update is (value: T) => T => typeof update === 'function';

/** View state that outlives the page. Storage is read on the first render only and written by the setter. */
export function useLocalStorage<T>(key: string, initialValue: T, transformFn: TransformFn<T> = JSON.parse) {
  const [value, setValue] = useState(() => readStoredValue(key, initialValue, transformFn));

  const storeValue = useCallback(
    (update: T | ((value: T) => T)) => {
      const newValue = isUpdater(update) ? update(value) : update;
      setValue(newValue);
      trySetLocalStorageItem(key, JSON.stringify(newValue));
    },
    [key, value],
  );
  const reset = useCallback(() => storeValue(initialValue), [storeValue, initialValue]);

  return [value, storeValue, reset] as const;
}

export function useLocalStorageReducer<State, Action>(
  key: string,
  reducer: (state: State, action: Action) => State,
  initialState: State,
  transformFn: TransformFn<State> = JSON.parse,
) {
  const [state, dispatch] = useReducer(reducer, key, () => readStoredValue(key, initialState, transformFn));

  useEffect(() => trySetLocalStorageItem(key, JSON.stringify(state)), [key, state]);

  return [state, dispatch] as const;
}
