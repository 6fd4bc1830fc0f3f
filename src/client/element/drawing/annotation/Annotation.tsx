/*
 * Draws an annotation on a transparent sheet, in a frame that keeps the proportions of the
 * drawing. The frame takes the double click that opens the editor, and children such as a resize
 * handle are placed after it.
 */
import type { ReactNode } from 'react';
import { ElementSheet } from '../../ElementSheet.tsx';
import type { ElementContainerProps, ElementViewProps } from '../../elementViewTypes.ts';
import { DrawingSvg } from '../DrawingSvg.tsx';
import { getDrawingAspectRatio } from '../drawingSize.ts';
import './Annotation.scss';

/** With the view's props alone, the annotation is read-only. */
type AnnotationProps = ElementViewProps &
  Partial<ElementContainerProps> & { tempSize?: { width: number }; onEdit?: () => void; children?: ReactNode };

export function Annotation({ children, onEdit, ...props }: AnnotationProps) {
  // Without `elementEvents`, the second copy of the drawing, the one with the class `grip`, is
  // left out.
  const { element, elementEvents } = props;

  return (
    <ElementSheet {...props} baseClass="Annotation" transparent>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: the toolbar does the same */}
      <div className="annotation-frame" style={{ aspectRatio: getDrawingAspectRatio(element) }} onDoubleClick={onEdit}>
        <DrawingSvg element={element} />
        {elementEvents && <DrawingSvg element={element} className="grip" />}
      </div>
      {children}
    </ElementSheet>
  );
}
