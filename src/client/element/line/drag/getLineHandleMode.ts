import { classNames } from '#client/utils/classNames.ts';

type HandleLook = {
  isDragging?: boolean;
  forceShow?: boolean;
  snapped?: boolean;
  snappedToGuide?: boolean;
  longHover?: boolean;
};

export const getLineHandleMode = ({ isDragging, forceShow, snapped, snappedToGuide, longHover }: HandleLook) =>
  classNames({
    dragging: isDragging,
    'force-show': forceShow,
    snapped,
    'guide-snapped': snappedToGuide,
    'long-hover': longHover,
  });
