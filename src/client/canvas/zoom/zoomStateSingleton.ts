type ZoomSubscriber = (scale: number) => void;

function createZoomState() {
  let isZooming = false;
  let endSubscribers = new Set<() => void>();
  const valueSubscribers = new Set<ZoomSubscriber>();

  return {
    getIsZooming: () => isZooming,

    setIsZooming(value: boolean) {
      isZooming = value;
      if (value) return;
      const due = endSubscribers;
      endSubscribers = new Set();
      for (const subscriber of due) subscriber();
    },

    /** Runs once, when the gesture has been committed. */
    registerZoomEndSubscriber(subscriber: () => void) {
      endSubscribers.add(subscriber);
    },

    setZoomValue(scale: number) {
      for (const subscriber of valueSubscribers) subscriber(scale);
    },

    registerZoomSubscriber(subscriber: ZoomSubscriber) {
      valueSubscribers.add(subscriber);
    },

    unregisterZoomSubscriber(subscriber: ZoomSubscriber) {
      valueSubscribers.delete(subscriber);
    },
  };
}

/** A gesture reaches the store only at its end; whoever must follow it frame by frame listens here. */
export const zoomState = createZoomState();
