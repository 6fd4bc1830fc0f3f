export type ZoomPopupPanel = { manuallySetMinScale: (minScale: number) => void };
export type ViewUtil = { manuallySetZoomValue: (percentage: number) => void };

export function createZoomComponentSingleton() {
  let zoomPopupPanel: ZoomPopupPanel | null = null;
  let viewUtil: ViewUtil | null = null;

  return {
    getZoomPopupPanelInstance: () => zoomPopupPanel,
    setZoomPopupPanelInstance(instance: ZoomPopupPanel) {
      zoomPopupPanel = instance;
    },
    removeZoomPopupPanelInstance() {
      zoomPopupPanel = null;
    },

    getViewUtilInstance: () => viewUtil,
    setViewUtilInstance(instance: ViewUtil) {
      viewUtil = instance;
    },
    removeViewUtilInstance() {
      viewUtil = null;
    },
  };
}

/** The two controls of the header that the canvas writes to directly during a gesture. */
export const zoomComponentSingleton = createZoomComponentSingleton();
