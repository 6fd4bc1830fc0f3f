import { partition } from 'es-toolkit';
import { memo, useMemo } from 'react';
import { shallowEqual } from 'react-redux';
import { getSearchHitIds } from '../../element/elementFilter/elementFilterSelector.ts';
import { getSelectedElementIdSet } from '../../element/selection/selectedElementsSelector.ts';
import { getCurrentBoardCanvasOriginPx } from '../../element/selectors/currentBoardSelector.ts';
import { useAppSelector } from '../../store/storeHooks.ts';
import type { ElementBox } from '../layout/elementBoxes.ts';
import { getOutlinePath, getTextPath, groupByPaper, groupByTile } from './sketchTiles.ts';
import './NoteSketches.scss';

type TileProps = { boxes: readonly ElementBox[] };

function SelectionRings({ boxes }: TileProps) {
  const selectedIds = useAppSelector(getSelectedElementIdSet);
  const selected = boxes.filter(({ id }) => selectedIds.has(id));
  return selected.length > 0 && <path className="selection" d={selected.map(getOutlinePath).join('')} />;
}

const Notes = ({ boxes }: TileProps) => (
  <>
    {Object.entries(groupByPaper(boxes)).map(([fill, notes]) => (
      <path key={fill} className="paper" style={{ fill }} d={notes.map(getOutlinePath).join('')} />
    ))}
    <path className="text" d={boxes.map(getTextPath).join('')} />
  </>
);

const Tile = memo(
  function Tile({ boxes }: TileProps) {
    const hitIds = useAppSelector(getSearchHitIds);
    const [shown, filteredOut] = partition(boxes, ({ id }) => !hitIds || hitIds.has(id));
    return (
      <g>
        <Notes boxes={shown} />
        {filteredOut.length > 0 && (
          <g className="filtered-out">
            <Notes boxes={filteredOut} />
          </g>
        )}
        <SelectionRings boxes={boxes} />
      </g>
    );
  },
  (previous, next) => shallowEqual(previous.boxes, next.boxes),
);

/** Stands in for the notes of a zoomed-out board that are not in the page: a few paths for hundreds of them. */
export const NoteSketches = memo(function NoteSketches({ boxes, gridSize }: TileProps & { gridSize: number }) {
  const origin = useAppSelector(getCurrentBoardCanvasOriginPx);
  const tiles = useMemo(() => Object.entries(groupByTile(boxes)), [boxes]);

  return (
    <svg className="NoteSketches" aria-hidden="true">
      <g transform={`translate(${-origin.x} ${-origin.y}) scale(${gridSize})`}>
        {tiles.map(([key, notes]) => (
          <Tile key={key} boxes={notes} />
        ))}
      </g>
    </svg>
  );
});
