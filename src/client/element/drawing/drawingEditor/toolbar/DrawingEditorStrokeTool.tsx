import { STROKE_SIZES } from '../drawingEditorConstants.ts';
import type { DrawingEditor } from '../useDrawingEditor.ts';
import { ToolbarButton } from './ToolbarButton.tsx';
import { ToolbarPopup } from './ToolbarPopup.tsx';

const SIZE_CHOICES = [
  { label: 'Small', size: STROKE_SIZES.SMALL },
  { label: 'Medium', size: STROKE_SIZES.MEDIUM },
  { label: 'Large', size: STROKE_SIZES.LARGE },
  { label: 'Extra large', size: STROKE_SIZES.EXTRA_LARGE },
];

const StrokeSample = ({ size }: { size: number }) => (
  <span className="stroke-sample" style={{ height: Math.min(size, STROKE_SIZES.EXTRA_LARGE) / 3 + 1 }} />
);

export function DrawingEditorStrokeTool({ editor }: { editor: DrawingEditor }) {
  const { pen, openPopup, setOpenPopup } = editor;
  const isOpen = openPopup === 'stroke';
  const close = () => setOpenPopup(undefined);

  function choose(size: number) {
    editor.setStrokeSize(size);
    close();
  }

  return (
    <>
      <ToolbarButton
        className="DrawingEditorStrokeButton"
        label="Stroke size"
        aria-expanded={isOpen}
        onClick={() => setOpenPopup(isOpen ? undefined : 'stroke')}
      >
        <StrokeSample size={pen.strokeSize} />
      </ToolbarButton>
      {isOpen && (
        <ToolbarPopup buttonSelector=".DrawingEditorStrokeButton" className="DrawingEditorStrokePopup" onClose={close}>
          <div className="sizes">
            {SIZE_CHOICES.map(({ label, size }, index) => (
              <ToolbarButton
                key={size}
                label={label}
                shortcut={[`${index + 1}`]}
                aria-pressed={size === pen.strokeSize}
                onClick={() => choose(size)}
              >
                <StrokeSample size={size} />
              </ToolbarButton>
            ))}
          </div>
        </ToolbarPopup>
      )}
    </>
  );
}
