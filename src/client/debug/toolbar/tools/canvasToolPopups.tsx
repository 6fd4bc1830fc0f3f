import { drawingTuning } from '#common/drawings/strokeOutline.ts';
import { DRAG_DEBUG_COLORS } from '../../overlays/dragDebugColors.ts';
import { DebugGlobalRangeInput, DebugSection, LabeledSettingsRow } from '../debugInputs.tsx';

const DRAG_SWITCHES = [
  ['showClientOffset', 'Show clientOffset'],
  ['showSourceClientOffset', 'Show sourceClientOffset'],
  ['showElementDragGroupPositioner', 'Show ElementDragGroupPositioner'],
  ['showElementDragPreviewPositioner', 'Show ElementDragPreviewPositioner'],
  ['showElementOffset', 'Show elementOffset'],
  ['showGrabOffset', 'Show grabOffset'],
  ['showCustomDragOffset', 'Show customDragOffset'],
] as const;

export const DragAndDropDebugToolPopup = () => (
  <>
    <LabeledSettingsRow label="Toggle all" toolProp="showAll" alsoSets={Object.keys(DRAG_DEBUG_COLORS)} />
    {DRAG_SWITCHES.map(([toolProp, label]) => (
      <LabeledSettingsRow key={toolProp} label={label} toolProp={toolProp} color={DRAG_DEBUG_COLORS[toolProp]} />
    ))}
  </>
);

const rim = { strokeWidth: 0 };

const setRimWidth = (width: number) =>
  document.documentElement.style.setProperty('--drawing-stroke-width', String(width));

const STROKE_SLIDERS = [
  { label: 'Thinning', details: 'The effect of pressure', prop: 'thinning', min: -1, max: 1, step: 0.05 },
  { label: 'Smoothing', details: 'Soften stroke edges', prop: 'smoothing', min: 0, max: 1, step: 0.05 },
  { label: 'Streamline', prop: 'streamline', min: 0, max: 1.5, step: 0.05 },
  { label: 'Start taper', prop: 'startTaper', min: 0, max: 200, step: 0.5 },
  { label: 'End taper', prop: 'endTaper', min: 0, max: 200, step: 0.5 },
] as const;

export const DrawingDebugToolPopup = () => (
  <>
    <DebugSection title="General settings" open>
      <LabeledSettingsRow label="Hide annotation overlay" toolProp="hideOverlay" />
      <LabeledSettingsRow label="Show path points" toolProp="showPathPoints" />
      <LabeledSettingsRow label="Show stroke points" toolProp="showStrokePoints" />
      <LabeledSettingsRow label="Show path bounding boxes" toolProp="showPathBoundingBox" />
    </DebugSection>
    <DebugSection title="Stroke properties" open>
      <LabeledSettingsRow label="Update all strokes" toolProp="updateAllStrokes" />
      <DebugGlobalRangeInput
        label="Path stroke width"
        details="Browser stroke - experiment"
        globalObject={rim}
        prop="strokeWidth"
        min={0}
        max={10}
        step={1}
        onChange={setRimWidth}
      />
      {STROKE_SLIDERS.map((slider) => (
        <DebugGlobalRangeInput key={slider.prop} {...slider} globalObject={drawingTuning} />
      ))}
    </DebugSection>
  </>
);

export const LiveCursorDebugToolPopup = () => (
  <LabeledSettingsRow label="Show cursor state" toolProp="showCursorState" />
);

export const ZoomDebugToolPopup = () => (
  <>
    <LabeledSettingsRow label="Show 0,0 origin" toolProp="showOrigin" />
    <LabeledSettingsRow label="Document view" toolProp="documentView" />
  </>
);
