import { Button } from '../buttons/Button.tsx';
import { Icon } from '../icons/Icon.tsx';
import { ICON_SIZES } from '../icons/iconConstants.ts';
import './modalButtons.scss';

type ModalCloseButtonProps = { close?: () => void; disableClose?: boolean | string; hideClose?: boolean };

export function ModalCloseButton({ close, disableClose, hideClose }: ModalCloseButtonProps) {
  if (!close || disableClose || hideClose) return null;
  return (
    <Button className="ModalCloseButton" aria-label="Close" onClickFn={() => close()}>
      <Icon name="close-x" size={ICON_SIZES.LARGE} />
    </Button>
  );
}
