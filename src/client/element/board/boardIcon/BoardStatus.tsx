import { compact } from 'es-toolkit';
import { Icon } from '#client/components/icons/Icon.tsx';
import type { IconName } from '#client/components/icons/iconSets.ts';
import { TooltipSource } from '#client/components/tooltips/TooltipSource.tsx';
import { useAppSelector } from '#client/store/storeHooks.ts';
import { classNames } from '#client/utils/classNames.ts';
import type { ImQVElement } from '#common/elements/elementModel.ts';
import { getLinkedElementId } from '#common/elements/utils/elementPropertyUtils.ts';
import { isAlias } from '#common/elements/utils/elementTypeUtils.ts';
import { getElementByIdSelector } from '../../selectors/elementSelector.ts';
import { getPhysicalBoardHasPasswordProtectedErrorSelector } from '../boardPasswordProtectedSelector.ts';
import { getBoardBarrier } from '../boardTileSelector.ts';
import { getMarkStyle, isBoardPublished, isBoardShared } from './boardMarkUtils.ts';
import './boardMarks.scss';

type StatusIcon = { icon: IconName; tooltip: string };
type BoardStatusProps = { element: ImQVElement; size: number };

const PUBLISHED: StatusIcon = { icon: 'board-published', tooltip: 'Read-only link enabled' };
const SHARED: StatusIcon = { icon: 'board-shared-users', tooltip: 'Shared' };
const PASSWORD_PROTECTED: StatusIcon = { icon: 'board-password-protected', tooltip: 'Password protected' };
const ACCESS_DENIED: StatusIcon = { icon: 'board-access-denied', tooltip: 'Access denied' };
const DELETED: StatusIcon = { icon: 'board-access-denied', tooltip: 'Deleted' };

const BARRIER_ICONS = { password: PASSWORD_PROTECTED, denied: ACCESS_DENIED, deleted: DELETED, trashed: undefined };

const getStandardIcons = (board: ImQVElement | undefined) =>
  compact([isBoardPublished(board) && PUBLISHED, isBoardShared(board) && SHARED]);

function BoardStatusIconRenderer({ icons, size }: { icons: StatusIcon[]; size: number }) {
  if (icons.length === 0) return null;

  return (
    <div className={classNames('BoardStatus', { 'multiple-icons': icons.length > 1 })} style={getMarkStyle(size)}>
      {icons.map(({ icon, tooltip }) => (
        <TooltipSource
          key={icon}
          enabled
          delay={300}
          distance={10}
          triggerOnMouseEnter
          tooltipText={<span className="board-status-tooltip">{tooltip}</span>}
        >
          <span className="status-mark" role="img" aria-label={tooltip}>
            <Icon name={icon} />
          </span>
        </TooltipSource>
      ))}
    </div>
  );
}

function AliasStatus({ element, size }: BoardStatusProps) {
  const board = useAppSelector((state) => getElementByIdSelector(state, { elementId: getLinkedElementId(element) }));
  const barrierIcon = useAppSelector((state) => {
    if (getPhysicalBoardHasPasswordProtectedErrorSelector(state, { element })) return PASSWORD_PROTECTED;
    const barrier = getBoardBarrier(state, { element });
    return barrier && BARRIER_ICONS[barrier];
  });
  return <BoardStatusIconRenderer icons={barrierIcon ? [barrierIcon] : getStandardIcons(board)} size={size} />;
}

export const BoardStatus = ({ element, size }: BoardStatusProps) =>
  isAlias(element) ? (
    <AliasStatus element={element} size={size} />
  ) : (
    <BoardStatusIconRenderer icons={getStandardIcons(element)} size={size} />
  );
