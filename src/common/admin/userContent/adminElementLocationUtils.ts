import type { AdminElement } from '../../api/adminApi.ts';
import { BoardSection } from '../../boards/boardConstants.ts';

/** Whether an element was deleted because nothing had been put into it, although something had. */
export const isAccidentalDeletion = ({ location, meta, contentSummary }: AdminElement) =>
  location?.section === BoardSection.DELETED && contentSummary !== '' && meta?.safeToDelete === true;
