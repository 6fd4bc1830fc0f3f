import type { MouseEvent } from 'react';
import { Button } from '../../components/buttons/Button.tsx';
import { EmojiImage } from '../../components/emoji/EmojiImage.tsx';
import { TooltipSource } from '../../components/tooltips/TooltipSource.tsx';
import { TooltipPosition } from '../../components/tooltips/tooltipConstants.ts';
import { useAppDispatch, useAppSelector } from '../../store/storeHooks.ts';
import { getCurrentUserId } from '../../user/currentUserSelector.ts';
import { classNames } from '../../utils/classNames.ts';
import { stopEventPropagation } from '../../utils/dom/domUtil.ts';
import { keepActivationKeys, keepToItself } from '../../utils/react/controlEvents.ts';
import { ElementReactionPillTooltip } from './ElementReactionPillTooltip.tsx';
import { updateReaction } from './reactionActions.ts';

const TOOLTIP_DELAY = 300;

type Props = { elementId: string; emojiCode: string; userIds: string[]; disabled: boolean; className?: string };

export function ElementReactionPill({ elementId, emojiCode, userIds, disabled, className }: Props) {
  const dispatch = useAppDispatch();
  const active = userIds.includes(useAppSelector(getCurrentUserId));

  function toggle(event: MouseEvent) {
    event.stopPropagation();
    dispatch(updateReaction({ updateIds: [elementId], emojiCode }));
  }

  return (
    <TooltipSource
      enabled
      triggerOnMouseEnter
      delay={TOOLTIP_DELAY}
      position={TooltipPosition.BOTTOM}
      tooltipText={<ElementReactionPillTooltip userIds={userIds} />}
    >
      <Button
        className={classNames('ElementReactionPill', className, { active })}
        aria-pressed={active}
        disabled={disabled}
        onClick={toggle}
        onMouseDown={keepToItself}
        onDoubleClick={stopEventPropagation}
        onKeyDown={keepActivationKeys}
      >
        <EmojiImage emojiCode={emojiCode} />
        <span className="count">{userIds.length}</span>
      </Button>
    </TooltipSource>
  );
}
