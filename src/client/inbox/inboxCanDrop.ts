import { fitsInList } from '../element/dnd/boardDropResults.ts';
import { makeCanDropFn, preventAllElementPredicate, preventSnappedDragDrop } from '../element/dnd/dropPredicates.ts';

export const inboxCanDrop = makeCanDropFn<{ isEditable?: boolean }>([
  ({ props }) => Boolean(props.isEditable),
  preventSnappedDragDrop,
  preventAllElementPredicate([(dragged) => typeof dragged !== 'string' && !fitsInList(dragged)]),
]);
