/*
 * Draws a checklist item as a checkbox beside the framework's own EditorBlock, which goes on
 * drawing the text. The checked state is not React state: it is read from the block's metadata on
 * each render, and a click writes the opposite value there by way of a new editor state.
 * checklistPlugin names this component as the renderer and passes the plugin functions along as
 * blockProps.
 */
import { type ContentBlock, EditorBlock } from 'draft-js';
import type { MouseEvent } from 'react';
import { Checkbox } from '#client/components/form/fields/Checkbox.tsx';
import { classNames } from '#client/utils/classNames.ts';
import { preventDefault } from '#client/utils/dom/domUtil.ts';
import { updateBlockMetadata } from '../../customRichUtils/blocks.ts';
import { BLOCK_METADATA } from '../../richText/richTextConstants.ts';
import type { PluginFunctions } from '../pluginTypes.ts';
import './ChecklistEditorBlock.scss';

/**
 * Only the props used here are listed. Draft.js passes more, and the spread hands them all on to
 * EditorBlock, which needs them.
 */
type Props = { block: ContentBlock; offsetKey: string; blockProps: PluginFunctions };

export function ChecklistEditorBlock(props: Props) {
  const { block, offsetKey, blockProps: editor } = props;
  // A block without the key in its data counts as unchecked.
  const checked = !!block.getData().get(BLOCK_METADATA.CHECKED);

  function toggleChecked(event: MouseEvent) {
    // In a read-only editor the click does nothing here and bubbles on to the surrounding
    // elements.
    if (!editor.getProps().isEditable) return;
    event.stopPropagation();
    // The editor state is fetched at the click and not at the render, so that changes made in
    // between are kept.
    editor.setEditorState(updateBlockMetadata(editor.getEditorState(), block, { [BLOCK_METADATA.CHECKED]: !checked }));
  }

  return (
    <div
      className={classNames('ChecklistEditorBlock', { checked, editable: editor.getProps().isEditable })}
      data-offset-key={offsetKey}
    >
      {/* The press is cancelled, so that the caret stays where it is. */}
      <Checkbox
        role="checkbox"
        aria-checked={checked}
        checked={checked}
        onMouseDown={preventDefault}
        onClick={toggleChecked}
      />
      <div className="text">
        <EditorBlock {...props} />
      </div>
    </div>
  );
}
