import type { ReactNode } from 'react';
import { DEFAULT_ICON_VIEW_WIDTH } from '#common/elements/elementConstants.ts';
import { DetailView } from '../../components/displayMode/DetailView.tsx';
import { IconView } from '../../components/displayMode/IconView.tsx';
import { getDomElementId } from '../../utils/dom/domUtil.ts';
import { gridPointsToPixels } from '../../utils/grid/gridUtils.ts';
import { ElementSheet } from '../ElementSheet.tsx';
import type { ElementEvents, ElementViewProps } from '../elementViewTypes.ts';
import { ELEMENT_CARD_CANVAS_INSET, type ElementClassProps, elementClassNames } from '../utils/elementUtil.ts';
import { BOARD_ICON_SIZE } from './boardIcon/boardMarkUtils.ts';
import './BoardFrame.scss';

export type BoardFrameProps = ElementViewProps &
  ElementClassProps & {
    /** The events of the element. A read-only view has none. */
    elementEvents?: ElementEvents;
  };

type Pieces = { iconElement: ReactNode; titleElement: ReactNode; secondaryElement?: ReactNode };

/** The side of the icon, in grid units. */
export const getBoardIconSize = ({ inList }: Pick<ElementViewProps, 'inList'>) => (inList ? 4.8 : BOARD_ICON_SIZE);

/** Lays out whatever stands for a board: a tile on a canvas, a row of paper in a list. */
export function BoardFrame({ iconElement, titleElement, secondaryElement, ...props }: BoardFrameProps & Pieces) {
  const { elementId, elementEvents, gridSize } = props;
  const pieces = { className: 'board-content', iconElement, titleElement, secondaryElement };

  if (props.inList) {
    return (
      <ElementSheet {...props} baseClass="Board">
        <DetailView {...pieces} />
      </ElementSheet>
    );
  }

  return (
    <div
      id={elementEvents && getDomElementId(elementId)}
      className={elementClassNames('Board board-tile', props)}
      style={{ width: gridPointsToPixels(DEFAULT_ICON_VIEW_WIDTH, gridSize) - ELEMENT_CARD_CANVAS_INSET }}
      {...elementEvents}
    >
      <IconView {...pieces} />
    </div>
  );
}
