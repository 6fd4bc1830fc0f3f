import { type MouseEvent, type PointerEvent, useRef } from 'react';
import { StyledButton } from '#client/components/buttons/StyledButton.tsx';
import { Icon } from '#client/components/icons/Icon.tsx';
import { classNames } from '#client/utils/classNames.ts';
import { TOOL_MODES } from '../drawingEditorConstants.ts';
import type { DrawingEditor } from '../useDrawingEditor.ts';
import { DrawingEditorColorTool } from './DrawingEditorColorTool.tsx';
import { DrawingEditorStrokeTool } from './DrawingEditorStrokeTool.tsx';
import { ToolbarButton } from './ToolbarButton.tsx';
import './DrawingEditorToolbar.scss';

const MODE_BUTTONS = [
  { mode: TOOL_MODES.DRAW, label: 'Pen', key: 'P', icon: 'drawing-input-apple-pencil' },
  { mode: TOOL_MODES.SELECT, label: 'Select', key: 'V', icon: 'drawing-editor-tool-select' },
  { mode: TOOL_MODES.ERASE, label: 'Eraser', key: 'E', icon: 'drawing-editor-tool-erase' },
] as const;

/** Keeps the hand that holds a pen from pressing a button. */
function usePalmGuard(isPenMode: () => boolean) {
  const isPalm = useRef(false);
  return {
    onPointerDownCapture({ pointerType }: PointerEvent) {
      isPalm.current = pointerType === 'touch' && isPenMode();
    },
    onClickCapture(event: MouseEvent) {
      if (isPalm.current) event.stopPropagation();
      isPalm.current = false;
    },
  };
}

const DrawingEditorToolbarUndoRedoTools = ({ editor: { store, canUndo, canRedo } }: { editor: DrawingEditor }) => (
  <div className="DrawingEditorToolbarUndoRedoTools DrawingEditorToolbarExtendedPanel">
    <ToolbarButton
      className={classNames({ disabled: !canUndo })}
      label="Undo stroke"
      shortcut={['cmd', 'Z']}
      aria-disabled={!canUndo}
      onClick={store.undoPath}
    >
      <Icon name="drawing-editor-undo" />
    </ToolbarButton>
    <ToolbarButton
      className={classNames({ disabled: !canRedo })}
      label="Redo stroke"
      shortcut={['cmd', 'shift', 'Z']}
      aria-disabled={!canRedo}
      onClick={store.redoPath}
    >
      <Icon name="drawing-editor-redo" />
    </ToolbarButton>
  </div>
);

const FULLNESS_TEXTS = {
  'nearly full': 'This drawing is nearly full.',
  full: 'This drawing is full. Save it, and go on in a new one.',
};

export function DrawingEditorToolbar({ editor }: { editor: DrawingEditor }) {
  return (
    <div className="DrawingEditorToolbar" role="toolbar" aria-label="Drawing" {...usePalmGuard(editor.isPenMode)}>
      {editor.fullness && (
        <p className="fullness" role="status">
          {FULLNESS_TEXTS[editor.fullness]}
        </p>
      )}
      {MODE_BUTTONS.map(({ mode, label, key, icon }) => (
        <ToolbarButton
          key={mode}
          className={classNames('DrawingModeToolModeButton', { active: mode === editor.toolMode })}
          label={label}
          shortcut={[key]}
          aria-pressed={mode === editor.toolMode}
          onClick={() => editor.setToolMode(mode)}
        >
          <Icon name={icon} />
        </ToolbarButton>
      ))}
      <span className="divider" />
      <DrawingEditorColorTool editor={editor} />
      <DrawingEditorStrokeTool editor={editor} />
      <span className="divider" />
      <DrawingEditorToolbarUndoRedoTools editor={editor} />
      <span className="divider" />
      <StyledButton className="thin" onClick={editor.discardAndClose}>
        Discard
      </StyledButton>
      <StyledButton className="primary thin" onClick={editor.saveAndClose}>
        Save
      </StyledButton>
    </div>
  );
}
