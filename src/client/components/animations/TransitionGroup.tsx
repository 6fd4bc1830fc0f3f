import {
  Children,
  cloneElement,
  isValidElement,
  type ReactElement,
  type ReactNode,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useState,
} from 'react';
import { classNames } from '../../utils/classNames.ts';

type Phase = 'appear' | 'enter' | 'leave';
type Child = ReactElement<{ className?: string }>;
/** Without a phase the child is at rest. */
type Entry = { child: Child; phase?: Phase };

type TransitionGroupProps = {
  name: string;
  /** In milliseconds. */
  timeout: number;
  leaveTimeout?: number;
  /** Also animates the children that are there from the start. */
  appear?: boolean;
  /** Each must hand its `className` to its root element. */
  children?: ReactNode;
};

const toElements = (children: ReactNode) => Children.toArray(children).filter(isValidElement) as Child[];

function mergeEntries(entries: Entry[], children: Child[]): Entry[] {
  const merged = children.map((child): Entry => {
    const known = entries.find((entry) => entry.child.key === child.key);
    return { child, phase: known && known.phase !== 'leave' ? known.phase : 'enter' };
  });
  let position = 0;
  for (const { child } of entries) {
    const index = merged.findIndex((entry) => entry.child.key === child.key);
    if (index >= 0) position = index + 1;
    else merged.splice(position++, 0, { child, phase: 'leave' });
  }
  return merged;
}

function finishPhase(entries: Entry[], { child, phase }: Entry): Entry[] {
  return entries.flatMap((entry) => {
    if (entry.child.key !== child.key || entry.phase !== phase) return [entry];
    return phase === 'leave' ? [] : [{ child: entry.child }];
  });
}

/**
 * Gives a child the class `<name>-appear`, `-enter` or `-leave`, and then the same with `-active`, until the timeout.
 * A child that is gone stays, with its last props, for that long.
 */
export function TransitionGroup({ name, timeout, leaveTimeout = timeout, appear, children }: TransitionGroupProps) {
  const [lastChildren, setLastChildren] = useState(children);
  const [entries, setEntries] = useState(() =>
    toElements(children).map((child): Entry => ({ child, phase: appear ? 'appear' : undefined })),
  );

  if (children !== lastChildren) {
    setLastChildren(children);
    setEntries(mergeEntries(entries, toElements(children)));
  }

  return entries.map((entry) => (
    <Transition
      key={entry.child.key}
      {...entry}
      name={name}
      timeout={entry.phase === 'leave' ? leaveTimeout : timeout}
      onEnd={() => setEntries((current) => finishPhase(current, entry))}
    />
  ));
}

function Transition({ child, phase, name, timeout, onEnd }: Entry & { name: string; timeout: number; onEnd(): void }) {
  const [activePhase, setActivePhase] = useState<Phase>();
  const handleEnd = useEffectEvent(onEnd);

  useLayoutEffect(() => {
    // The start styles are measured, so that the browser takes them in: without that there is nothing to ease from.
    if (phase) document.body.getBoundingClientRect();
    setActivePhase(phase);
  }, [phase]);

  useEffect(() => {
    if (!phase) return;
    const timer = setTimeout(() => handleEnd(), timeout);
    return () => clearTimeout(timer);
  }, [phase, timeout]);

  if (!phase) return child;
  const activeClass = activePhase === phase && `${name}-${phase}-active`;
  return cloneElement(child, { className: classNames(child.props.className, `${name}-${phase}`, activeClass) });
}
