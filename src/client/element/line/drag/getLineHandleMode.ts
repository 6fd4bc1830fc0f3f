import { classNames } from '#client/utils/classNames.ts';

type HandleLook = { isDragging?: boolean; snapped?: boolean; longHover?: boolean };

export const getLineHandleMode = ({ isDragging, snapped, longHover }: HandleLook) =>
  classNames({ dragging: isDragging, snapped, 'long-hover': longHover });
