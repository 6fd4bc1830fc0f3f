import type { MouseEventHandler } from 'react';
import { Button } from '#client/components/buttons/Button.tsx';
import { Icon } from '#client/components/icons/Icon.tsx';
import type { IconName } from '#client/components/icons/iconSets.ts';

export const ModalToolbarButton = (props: { icon: IconName; label: string; onClick: MouseEventHandler }) => (
  <Button className="ModalToolbarButton" onClickFn={props.onClick}>
    <span className="button-contents">
      <Icon name={props.icon} />
      {props.label}
    </span>
  </Button>
);
