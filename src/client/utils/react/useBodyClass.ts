import { useEffect } from 'react';

/** How many views have asked for each class. It stays until the last of them has gone. */
const holders = new Map<string, number>();

function countHolder(className: string, step: number) {
  const count = (holders.get(className) ?? 0) + step;
  holders.set(className, count);
  document.body.classList.toggle(className, count > 0);
}

export function useBodyClass(className: string | false | null | undefined) {
  useEffect(() => {
    if (!className) return;
    countHolder(className, 1);
    return () => countHolder(className, -1);
  }, [className]);
}
