/**
 * Gives the switches of drag debugging their marker colours, as references to CSS variables. The
 * overlay looks a colour up under the name of the switch it tests.
 */
export const DRAG_DEBUG_COLORS = {
  showClientOffset: 'var(--debug-ui-point-client-offset-color)',
  showSourceClientOffset: 'var(--debug-ui-point-source-client-offset-color)',
  showElementDragGroupPositioner: 'var(--debug-ui-point-element-drag-group-positioner-color)',
  showElementDragPreviewPositioner: 'var(--debug-ui-point-element-drag-preview-positioner-color)',
  showElementOffset: 'var(--debug-ui-line-element-offset-color)',
  showGrabOffset: 'var(--debug-ui-line-grab-offset-color)',
  showCustomDragOffset: 'var(--debug-ui-line-custom-drag-offset-color)',
} as const;
