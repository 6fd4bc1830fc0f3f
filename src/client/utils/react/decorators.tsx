import { omit } from 'es-toolkit';
import { type ComponentType, memo, useEffect, useMemo, useState } from 'react';
import { shallowEqual } from '#common/utils/equality.ts';
import { rafThrottle } from '../animationFrames.ts';
import { useUpdateEffect } from './useUpdateEffect.ts';

/** Changes that are confined to these props do not redraw the view. */
export const dontUpdateForKeys =
  (keys: readonly string[]) =>
  <Props extends Record<string, unknown>>(View: ComponentType<Props>) =>
    memo(View, (previous, next) => shallowEqual(omit(previous, keys), omit(next, keys)));

/** Draws the view at most once per frame, with the latest props. */
export function renderThrottleDecorator<Props extends object>(View: ComponentType<Props>) {
  return function RenderThrottle(props: Props) {
    const [shownProps, setShownProps] = useState(props);
    const [show] = useState(() => rafThrottle((latest: Props) => setShownProps(latest)));
    useUpdateEffect(() => show(props), [props]);
    useEffect(() => show.cancel, [show]);
    return useMemo(() => <View {...shownProps} />, [shownProps]);
  };
}

/** Draws nothing until `delay` milliseconds after mounting. */
export function delayRenderDecorator<Props extends object>(View: ComponentType<Props>) {
  return function DelayRender(props: Props & { delay?: number }) {
    const [delay] = useState(props.delay);
    const [isDue, setIsDue] = useState(!delay);
    useEffect(() => {
      if (!delay) return;
      const timer = setTimeout(() => setIsDue(true), delay);
      return () => clearTimeout(timer);
    }, [delay]);
    return isDue ? <View {...props} /> : null;
  };
}
