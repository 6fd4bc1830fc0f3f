import { useEffect, useState } from 'react';
import { Button } from '#client/components/buttons/Button.tsx';
import { Icon } from '#client/components/icons/Icon.tsx';
import { getCurrentBoardId } from '#client/currentBoard/currentBoardIdSelector.ts';
import { getAttachment } from '#client/element/attachments/attachmentsSelector.ts';
import { getChildElements } from '#client/element/dnd/draggedElements.ts';
import { getElements } from '#client/element/selectors/elementSelector.ts';
import { navigateToElement } from '#client/routing/navigationActions.ts';
import { useAppStore } from '#client/store/storeHooks.ts';
import { useCapturedKeyDown } from '#client/utils/keyboard/useCapturedKeyDown.ts';
import { getHasImageToShow } from '../imageElementUtils.ts';
import { fetchFileFacts } from './fileFactsActions.ts';
import { getOrderedImageIds } from './imageModalUtils.ts';

const STEPS: Partial<Record<string, number>> = { ArrowLeft: -1, ArrowUp: -1, ArrowRight: 1, ArrowDown: 1 };

/** Leads round the images of the board, in the order that they had when it was first shown. */
export function ImageModalNavigation({ elementId }: { elementId: string }) {
  const { dispatch, getState } = useAppStore();
  const [ids] = useState(() => {
    const state = getState();
    const hasPicture = (id: string) =>
      getHasImageToShow({ element: getElements(state).get(id), attachment: getAttachment(state, id) });
    const getChildren = (id: string) => [...getChildElements(state, id)];
    return getOrderedImageIds(getCurrentBoardId(state) ?? '', getChildren).filter(hasPicture);
  });
  useEffect(() => void dispatch(fetchFileFacts(ids)), [dispatch, ids]);
  const canNavigate = ids.length > 1 && ids.includes(elementId);

  const go = (step: number) =>
    dispatch(navigateToElement({ elementId: ids[(ids.indexOf(elementId) + step + ids.length) % ids.length] }));

  useCapturedKeyDown((event) => {
    const step = STEPS[event.key];
    if (!step || !canNavigate || event.altKey || event.metaKey) return;
    event.preventDefault();
    go(step);
  });

  return (
    canNavigate && (
      <div className="ImageModalNavigation show">
        <Button className="nav left" aria-label="Previous" onClickFn={() => go(-1)}>
          <Icon name="chevron-left-large" />
        </Button>
        <Button className="nav right" aria-label="Next" onClickFn={() => go(1)}>
          <Icon name="chevron-left-large" />
        </Button>
      </div>
    )
  );
}
