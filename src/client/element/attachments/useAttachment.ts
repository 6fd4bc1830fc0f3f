import { useAppDispatch, useAppSelector } from '../../store/storeHooks.ts';
import { cleanElementAttachment } from './attachmentActions.ts';
import { getAttachment } from './attachmentsSelector.ts';

/** The upload into an element, as `ElementImage` takes it. */
export function useAttachment(elementId: string) {
  const dispatch = useAppDispatch();
  const attachment = useAppSelector((state) => getAttachment(state, elementId));
  return { attachment, onAttachmentReplaced: () => dispatch(cleanElementAttachment(elementId)) };
}
