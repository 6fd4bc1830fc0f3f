import type { ComponentProps } from 'react';
import type { ElementContent } from '#common/elements/elementModel.ts';
import { buildElementRecord } from '#common/elements/testing/elementBuilder.ts';
import { Specimen } from '../../gallery/Specimen.tsx';
import { useAppSelector } from '../../store/storeHooks.ts';
import { getGridSize } from '../../utils/grid/gridSizeSelector.ts';
import { Card } from './Card.tsx';

const TEXT = 'Oak, 1.8 m, no back. The seat should sit at wall height so that both read as one line.';

function Note({ content, ...state }: { content?: ElementContent } & Partial<ComponentProps<typeof Card>>) {
  const gridSize = useAppSelector(getGridSize);
  const element = buildElementRecord({ content: { textContent: TEXT, ...content } });
  return <Card elementId="note" element={element} currentBoardId="board" gridSize={gridSize} isEditable {...state} />;
}

export const NoteStates = () => (
  <Specimen label="Rest, selected, editing, locked, empty, cut off" wide>
    <Note />
    <Note isSelected />
    <Note isSelected isEditing />
    <Note isSelected isLocked />
    <Note content={{ textContent: null }} />
    <Note content={{ textContent: TEXT.repeat(3), maxHeight: 10 }} />
  </Specimen>
);

export const NoteColours = () => (
  <Specimen label="Strip, papers, transparent" wide>
    <Note content={{ color: 'CYAN' }} />
    <Note content={{ background: { color: 'SAND' } }} />
    <Note content={{ background: { color: 'INK' } }} />
    <Note content={{ transparent: { enabled: true } }} />
  </Specimen>
);
