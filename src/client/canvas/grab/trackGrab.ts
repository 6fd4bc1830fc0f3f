import { getPoint } from '#common/maths/geometry/point.ts';
import { zoomControllerSingleton } from '../zoom/zoomControllerSingleton.ts';
import { clientPointToViewportPoint } from '../zoom/zoomEventPositionUtils.ts';

/** A press that moves less is a click: the middle button opens links. */
const START_DISTANCE_PX = 3;

type GrabTracking = { press: MouseEvent; viewport: HTMLElement; setGrabbing: (isGrabbing: boolean) => void };

/** Moves the canvas with the pointer until the button is released. Returns the function that ends it sooner. */
export function trackGrab({ press, viewport, setGrabbing }: GrabTracking) {
  const listeners = new AbortController();
  const options = { signal: listeners.signal, capture: true };
  let { clientX: lastX, clientY: lastY } = press;
  let isGrabbing = false;

  function moveBoard(x: number, y: number) {
    const controller = zoomControllerSingleton.current;
    const scale = controller?.getZoom().scale ?? 1;
    // A board that is smaller than the view has no scroll to be moved by.
    if (scale < 1) {
      const pointer = clientPointToViewportPoint(viewport, getPoint(lastX + x, lastY + y));
      controller?.zoomTowards(scale, pointer, getPoint(x, y));
    } else viewport.scrollBy(-x, -y);
  }

  function stop() {
    listeners.abort();
    if (isGrabbing) zoomControllerSingleton.current?.finish();
    setGrabbing(false);
  }

  function handleMouseMove({ clientX, clientY, buttons }: MouseEvent) {
    // Without a pressed button, the release went to somebody else, such as a menu of the system.
    if (buttons === 0) return stop();
    if (!isGrabbing) {
      if (Math.hypot(clientX - lastX, clientY - lastY) < START_DISTANCE_PX) return;
      isGrabbing = true;
      setGrabbing(true);
    }
    moveBoard(clientX - lastX, clientY - lastY);
    [lastX, lastY] = [clientX, clientY];
  }

  window.addEventListener('mousemove', handleMouseMove, options);
  window.addEventListener('mouseup', stop, options);
  return stop;
}
