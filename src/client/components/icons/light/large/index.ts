import type { IconSetIndex } from '../../drawing.ts';
import { cellTypeIcons } from './cellTypeIcons.ts';
import { controlIcons } from './controlIcons.ts';
import { cursorIcons } from './cursorIcons.ts';
import { elementIcons } from './elementIcons.ts';
import { illustrations } from './illustrations.ts';
import { mediaIcons } from './mediaIcons.ts';
import { menuIcons } from './menuIcons.ts';
import { miniElementIcons } from './miniElementIcons.ts';
import { navigationIcons } from './navigationIcons.ts';
import { notificationIcons } from './notificationIcons.ts';
import { statusIcons } from './statusIcons.ts';
import { toolbarIcons } from './toolbarIcons.ts';

export const lightLargeIcons = {
  ...cellTypeIcons,
  ...controlIcons,
  ...cursorIcons,
  ...elementIcons,
  ...illustrations,
  ...mediaIcons,
  ...menuIcons,
  ...miniElementIcons,
  ...navigationIcons,
  ...notificationIcons,
  ...statusIcons,
  ...toolbarIcons,
} satisfies IconSetIndex;
