import { Icon } from '#client/components/icons/Icon.tsx';
import { getMarkStyle } from './boardMarkUtils.ts';
import './boardMarks.scss';

export const BoardShortcutIcon = ({ size }: { size: number }) => (
  <div className="BoardShortcutIcon" style={getMarkStyle(size)} role="img" aria-label="Shortcut">
    <Icon name="board-shortcut" />
  </div>
);
