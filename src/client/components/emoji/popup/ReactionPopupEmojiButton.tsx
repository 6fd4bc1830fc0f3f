import { classNames } from '#client/utils/classNames.ts';
import { preventDefault } from '#client/utils/dom/domUtil.ts';
import { Button, type ButtonProps } from '../../buttons/Button.tsx';
import { EmojiImage } from '../EmojiImage.tsx';

type Props = ButtonProps & { emojiCode: string; label: string; selected?: boolean };

/** A press leaves the focus where it is: in the search field, or in the to-do that is being reacted to. */
export const ReactionPopupEmojiButton = ({ emojiCode, label, selected, className, ...props }: Props) => (
  <Button
    {...props}
    className={classNames('ReactionPopupEmojiButton', className, { selected })}
    title={label}
    aria-label={label}
    aria-pressed={selected}
    onMouseDown={preventDefault}
  >
    <EmojiImage emojiCode={emojiCode} />
  </Button>
);
