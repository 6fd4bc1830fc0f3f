import { useAppDispatch, useAppSelector } from '../../store/storeHooks.ts';
import { getCanvasElementBoxes } from '../layout/elementBoxes.ts';
import { getInboxTabOrder } from './elementTabOrder.ts';
import { type BoardEdge as Edge, enterBoard } from './stepThroughElements.ts';

/** The way into the elements of the canvas or the inbox for the Tab key, from before or from behind. */
export function BoardEdge({ edge, isInInbox = false }: { edge: Edge; isInInbox?: boolean }) {
  const dispatch = useAppDispatch();
  const hasElements = useAppSelector((state) =>
    isInInbox ? getInboxTabOrder(state).length > 0 : getCanvasElementBoxes(state).length > 0,
  );
  return (
    // biome-ignore lint/a11y: it hands the focus on to an element at once
    <span
      className={`BoardEdge ${edge}`}
      tabIndex={hasElements ? 0 : -1}
      onFocus={() => dispatch(enterBoard(edge, isInInbox))}
      // A window that comes back to the front would give it the focus again, and so lead to its first or last element.
      onBlur={({ currentTarget }) => currentTarget.blur()}
    />
  );
}
