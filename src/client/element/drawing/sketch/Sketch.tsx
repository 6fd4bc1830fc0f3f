import type { ReactNode } from 'react';
import { Caption } from '#client/components/caption/Caption.tsx';
import { IconLight } from '#client/components/icons/Icon.tsx';
import { getPlatformFeaturesSelector } from '#client/platform/platformSelector.ts';
import { useAppSelector } from '#client/store/storeHooks.ts';
import { getDrawing } from '#common/drawings/drawingModel.ts';
import { ElementSheet } from '../../ElementSheet.tsx';
import type { ElementContainerProps, ElementViewProps } from '../../elementViewTypes.ts';
import { DrawingSvg } from '../DrawingSvg.tsx';
import { getDrawingAspectRatio } from '../drawingSize.ts';
import './Sketch.scss';

/** With the view's props alone, the sketch is read-only. */
type SketchProps = ElementViewProps &
  Partial<ElementContainerProps> & { tempSize?: { width: number }; onOpen?: () => void; children?: ReactNode };

function EmptySketch({ isEditable }: { isEditable?: boolean }) {
  const supportsMouse = useAppSelector((state) => getPlatformFeaturesSelector(state).supportsMouse);

  return (
    <div className="EmptySketch">
      <span className="icon-container">
        <IconLight name="drawing-empty-placeholder" />
      </span>
      {isEditable && <div className="text">Double {supportsMouse ? 'click' : 'tap'} to start drawing</div>}
    </div>
  );
}

export function Sketch({ children, onOpen, ...props }: SketchProps) {
  const { element } = props;

  return (
    <ElementSheet {...props} baseClass="Sketch">
      {/* biome-ignore lint/a11y/noStaticElementInteractions: the toolbar and the space bar open it too */}
      <div className="sketch-frame" style={{ aspectRatio: getDrawingAspectRatio(element) }} onDoubleClick={onOpen}>
        {getDrawing(element) ? <DrawingSvg element={element} /> : <EmptySketch isEditable={props.isEditable} />}
      </div>
      <Caption {...props} />
      {children}
    </ElementSheet>
  );
}
