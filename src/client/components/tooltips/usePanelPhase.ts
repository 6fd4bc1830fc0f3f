import { useEffect, useEffectEvent, useState } from 'react';

export type PanelTiming = {
  /** Milliseconds before it shows. */
  delay?: number;
  /** Milliseconds for which it shows. */
  duration?: number;
  /** Fades out when it hides itself. */
  fade?: boolean;
  /** The name of an event, anywhere in the window, on which it hides. */
  hideOnEvent?: string;
  /** Called when it has hidden itself. */
  onHide?: () => void;
};

type Phase = 'waiting' | 'shown' | 'leaving' | 'hidden';

const NEXT_PHASE = { waiting: 'shown', shown: 'leaving', leaving: 'hidden', hidden: 'hidden' } as const;
const FADE_OUT_TIME = 90;

export function usePanelPhase({ delay = 0, duration, fade, hideOnEvent, onHide }: PanelTiming): Phase {
  const [phase, setPhase] = useState<Phase>(delay ? 'waiting' : 'shown');
  const timeLeft = {
    waiting: delay,
    shown: duration || undefined,
    leaving: fade ? FADE_OUT_TIME : 0,
    hidden: undefined,
  }[phase];
  const reportHidden = useEffectEvent(() => onHide?.());

  useEffect(() => {
    if (phase === 'hidden') reportHidden();
    if (timeLeft === undefined) return;
    const timer = setTimeout(() => setPhase(NEXT_PHASE[phase]), timeLeft);
    return () => clearTimeout(timer);
  }, [phase, timeLeft]);

  useEffect(() => {
    if (!hideOnEvent) return;
    const hide = () => setPhase((current) => (current === 'shown' ? 'leaving' : 'hidden'));
    window.addEventListener(hideOnEvent, hide, true);
    return () => window.removeEventListener(hideOnEvent, hide, true);
  }, [hideOnEvent]);

  return phase;
}
