import type { CSSProperties, ReactNode } from 'react';
import { classNames } from '../../utils/classNames.ts';
import { TransitionGroup } from '../animations/TransitionGroup.tsx';
import './ElementTag.scss';

const POP_DURATION = 700;

type ElementTagProps = { children?: ReactNode; forceLeave?: boolean; className?: string; style?: CSSProperties };

export const ElementTag = ({ children, forceLeave, className, style }: ElementTagProps) => (
  <TransitionGroup name="pop" timeout={POP_DURATION} appear>
    {children && !forceLeave && (
      <div key="tag" className={classNames('ElementTag', className)} style={style}>
        {children}
      </div>
    )}
  </TransitionGroup>
);
