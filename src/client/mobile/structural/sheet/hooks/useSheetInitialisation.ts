import { useEffect, useEffectEvent, useState } from 'react';
import { getInitialSnapPoint } from '../utils/snapPointUtils.ts';
import type { SheetProps } from './useSheet.ts';

/**
 * Raises an opened sheet to its first snap point, and returns that point. A sheet that goes by its content
 * follows it: content may arrive late, or give way to a question.
 */
export function useSheetInitialisation(props: SheetProps) {
  const { sheetRef, isSheetOpen, defaultSnapPoint } = props;
  const [initialSnapPoint, setInitialSnapPoint] = useState(0);

  const measure = useEffectEvent((sheet: HTMLElement) => {
    const snapPoint = getInitialSnapPoint(defaultSnapPoint, sheet);
    const isWhereUserPutIt = props.activeSnapPoint !== 0 && props.activeSnapPoint !== initialSnapPoint;
    setInitialSnapPoint(snapPoint);
    if (!isWhereUserPutIt) props.dispatchUpdateActiveSnapPoint(snapPoint);
  });

  // One view may close the record and the next open it again within a single commit.
  const isUnplaced = props.activeSnapPoint === 0;
  useEffect(() => {
    const sheet = sheetRef.current;
    if (!isSheetOpen || !sheet) return undefined;

    let frame = 0;
    function measureSoon() {
      cancelAnimationFrame(frame);
      frame = requestAnimationFrame(() => sheet && measure(sheet));
    }

    const goesByContent = typeof defaultSnapPoint !== 'number';
    // Placing the sheet runs this again, and may have cancelled the measuring of content that came in between.
    if (isUnplaced || goesByContent) measureSoon();
    const observer = new MutationObserver(measureSoon);
    if (goesByContent) {
      observer.observe(sheet, { childList: true, subtree: true });
      window.addEventListener('resize', measureSoon);
    }
    return () => {
      cancelAnimationFrame(frame);
      observer.disconnect();
      window.removeEventListener('resize', measureSoon);
    };
  }, [sheetRef, isSheetOpen, isUnplaced, defaultSnapPoint]);

  return initialSnapPoint;
}
