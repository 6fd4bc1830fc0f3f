import { Button } from '../../../components/buttons/Button.tsx';
import { Icon } from '../../../components/icons/Icon.tsx';
import type { IconName } from '../../../components/icons/iconSets.ts';

export const ModalToolbarButton = (props: { icon: IconName; label: string; onClick: () => void }) => (
  <Button className="ModalToolbarButton" onClickFn={props.onClick}>
    <Icon name={props.icon} />
    {props.label}
  </Button>
);
