const canScroll = (node: HTMLElement) =>
  node.scrollHeight > node.clientHeight &&
  (node.dataset.scrollable === 'true' || /auto|scroll/.test(getComputedStyle(node).overflowY));

function getScrollableParentElementsOfTarget(target: Element, content: HTMLElement | null) {
  const regions: HTMLElement[] = [];
  for (let node: Element | null = target; node && content?.contains(node); node = node.parentElement) {
    if (node instanceof HTMLElement && canScroll(node)) regions.push(node);
  }
  return regions;
}

/** A finger scrolls what it lies on, unless it pulls down where all of that is at its top: then it drags the sheet. */
export function isMoveScroll(target: Element, velocity: number, content: HTMLElement | null) {
  const regions = getScrollableParentElementsOfTarget(target, content);
  return regions.length > 0 && (velocity >= 0 || regions.some((region) => region.scrollTop > 0));
}
