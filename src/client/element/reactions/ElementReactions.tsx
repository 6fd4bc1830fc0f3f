import { useMemo } from 'react';
import { ElementReactionAddButton } from './ElementReactionAddButton.tsx';
import { ElementReactionPill } from './ElementReactionPill.tsx';
import { getUniqueReactions, readReactions } from './reactionUtil.ts';
import './ElementReactions.scss';

type ElementReactionsProps = {
  /** The id of an element or a comment. */
  elementId: string;
  /** The reactions as they are stored. */
  reactions: unknown;
  canReact: boolean;
  pillClassName?: string;
  addButtonClassName?: string;
};

export function ElementReactions(props: ElementReactionsProps) {
  const { elementId, reactions, canReact } = props;
  const groups = useMemo(() => getUniqueReactions(readReactions(reactions)), [reactions]);
  if (groups.length === 0) return null;

  return (
    <div className="ElementReactions">
      {groups.map((group) => (
        <ElementReactionPill
          key={group.emojiCode}
          {...group}
          className={props.pillClassName}
          elementId={elementId}
          disabled={!canReact}
        />
      ))}
      {canReact && <ElementReactionAddButton elementId={elementId} className={props.addButtonClassName} />}
    </div>
  );
}
