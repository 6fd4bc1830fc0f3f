const PULSE_CLASS = 'pulse';

const timeoutMap = new WeakMap<Element, ReturnType<typeof setTimeout>>();

function endPulse(element: Element) {
  clearTimeout(timeoutMap.get(element));
  timeoutMap.delete(element);
  element.classList.remove(PULSE_CLASS);
}

export function triggerBackgroundPulseCssAnimation(selector: string, duration = 400) {
  const element = document.querySelector(selector);
  if (!element) return;

  if (timeoutMap.has(element)) {
    endPulse(element);
    // An animation starts over only once the browser has seen the element without its class.
    element.getBoundingClientRect();
  }
  element.classList.add(PULSE_CLASS);
  timeoutMap.set(element, setTimeout(endPulse, duration, element));
}
