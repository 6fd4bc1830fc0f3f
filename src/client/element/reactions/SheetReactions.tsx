import { canReact } from '#common/permissions/permissionUtil.ts';
import type { ElementEvents, ElementViewProps } from '../elementViewTypes.ts';
import { getShownReactions, LoadableElementReactions } from './loadableReactionViews.ts';

/** The reactions to a card-like element. */
export function SheetReactions(props: ElementViewProps & { elementEvents?: ElementEvents }) {
  const reactions = getShownReactions(props.element);
  return (
    reactions && (
      <LoadableElementReactions
        elementId={props.elementId}
        reactions={reactions}
        canReact={!!props.elementEvents && canReact(props.permissions)}
      />
    )
  );
}
