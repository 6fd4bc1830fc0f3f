const visibleIds = new Set<string>();

/** The elements of lists that are in or near the visible part of their scrolling container. */
export const currentlyVisibleElementsSingleton = {
  getIsVisible: (id: string) => visibleIds.has(id),

  updateVisibility(id: string, isVisible: boolean) {
    if (isVisible) visibleIds.add(id);
    else visibleIds.delete(id);
  },

  remove(id: string) {
    visibleIds.delete(id);
  },
};
