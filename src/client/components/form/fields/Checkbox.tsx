import { type ComponentProps, useState } from 'react';
import { hapticsImpactLight } from '#client/hybridApp/hapticsUtils.ts';
import { classNames } from '#client/utils/classNames.ts';
import { IconLight } from '../../icons/Icon.tsx';
import './Checkbox.scss';

type CheckboxProps = ComponentProps<'div'> & { checked?: boolean; error?: boolean };

/** The drawn box. One that starts ticked shows no animation. */
export function Checkbox({ checked = false, error, className, ...props }: CheckboxProps) {
  const [firstChecked] = useState(checked);
  const [animate, setAnimate] = useState(false);
  if (checked !== firstChecked && !animate) setAnimate(true);

  return (
    <div
      {...props}
      onClickCapture={hapticsImpactLight}
      className={classNames('Checkbox', className, { checked, error, animate })}
      contentEditable={false}
      suppressContentEditableWarning
    >
      <IconLight name="checkbox-animated" />
    </div>
  );
}
