import { type ReactNode, useState } from 'react';
import { Button } from '../../components/buttons/Button.tsx';
import { classNames } from '../../utils/classNames.ts';

type HoverRevealProps = { className?: string; revealChildren: ReactNode; children: ReactNode };

/** Shows more while the pointer rests on it; a click keeps it open. */
export function HoverReveal({ className, revealChildren, children }: HoverRevealProps) {
  const [isHovered, setIsHovered] = useState(false);
  const [isFixed, setIsFixed] = useState(false);

  return (
    <span
      className={classNames('AdminDashboardHoverReveal', className, { fixed: isFixed })}
      onPointerEnter={() => setIsHovered(true)}
      onPointerLeave={() => setIsHovered(false)}
    >
      <Button className="trigger" aria-expanded={isFixed} onClick={() => setIsFixed(!isFixed)}>
        {children}
      </Button>
      {(isHovered || isFixed) && <span className="hover-popup">{revealChildren}</span>}
    </span>
  );
}
