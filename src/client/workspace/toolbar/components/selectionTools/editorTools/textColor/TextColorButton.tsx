import { Button } from '#client/components/buttons/Button.tsx';
import { classNames } from '#client/utils/classNames.ts';
import { preventDefault } from '#client/utils/dom/domUtil.ts';
import './TextColorButton.scss';

export type TextColorButtonProps = {
  label: string;
  /** Names the colour that is shown: "text-red", "bg-pink", "text-default". */
  className: string;
  active: boolean;
  onSelect: () => void;
  customTextColor?: string;
  customBackgroundColor?: string;
};

/** Leaves the focus, and the editor's selection, where it is. */
export const TextColorButton = (props: TextColorButtonProps) => (
  <Button
    className={classNames('TextColorButton', props.className, { active: props.active })}
    style={{ color: props.customTextColor, backgroundColor: props.customBackgroundColor }}
    title={props.label}
    aria-label={props.label}
    aria-pressed={props.active}
    onPointerDown={preventDefault}
    onMouseDown={preventDefault}
    onClick={props.onSelect}
  >
    A
  </Button>
);
