import { type MouseEvent, memo } from 'react';
import { getIsElementFilterActive } from '../element/elementFilter/elementFilterSelector.ts';
import { isPlatformIframe } from '../platform/platformDetailsUtils.ts';
import { getPlatformDetailsSelector } from '../platform/platformSelector.ts';
import { useAppDispatch, useAppSelector } from '../store/storeHooks.ts';
import { isEditableSelector } from '../workspace/workspaceSelector.ts';
import { Inbox } from './Inbox.tsx';
import { InboxClosed } from './InboxClosed.tsx';
import { closeInbox, openInbox } from './inboxActions.ts';
import { getInboxElementIds, getIsInboxOpen } from './inboxSelector.ts';

/** Whoever opened or closed the inbox by keyboard finds the focus on the button that now stands for the pressed one. */
const focusToggle = () => document.querySelector<HTMLElement>('.InboxClosed, .close-inbox button')?.focus();

/** The current board's unsorted elements, beside the canvas: a panel, or a narrow tab. */
export const InboxContainer = memo(function InboxContainer({ currentBoardId }: { currentBoardId: string }) {
  const dispatch = useAppDispatch();
  const isOpen = useAppSelector(getIsInboxOpen);
  const inboxElementIds = useAppSelector(getInboxElementIds);
  const isEmbedded = useAppSelector((state) => isPlatformIframe(getPlatformDetailsSelector(state)));
  const isEditable = useAppSelector(isEditableSelector);
  const isHeldOpen = useAppSelector(getIsElementFilterActive);
  if ((isEmbedded || !isEditable) && inboxElementIds.length === 0) return null;

  const handleToggle = (event: MouseEvent) => {
    event.stopPropagation();
    // The tab and "Close" take each other's place, so the second half of a double click would undo the first.
    if (event.detail <= 1) dispatch(isOpen ? closeInbox(currentBoardId) : openInbox(currentBoardId));
    if (event.detail === 0) requestAnimationFrame(focusToggle);
  };

  const props = { currentBoardId, inboxElementIds };
  return isOpen ? (
    <Inbox {...props} onClose={isHeldOpen ? undefined : handleToggle} />
  ) : (
    <InboxClosed {...props} onOpen={handleToggle} />
  );
});
