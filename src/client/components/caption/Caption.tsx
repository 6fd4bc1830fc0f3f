import { type MouseEventHandler, useEffect } from 'react';
import { getCaption, getContentField, getShowCaption } from '#common/elements/utils/elementPropertyUtils.ts';
import { getCaptionEditorId, getCaptionEditorKey } from '../../element/editing/elementEditorUtils.ts';
import type { ElementContainerProps, ElementViewProps } from '../../element/elementViewTypes.ts';
import { isElementBelowEditableWidth } from '../../element/utils/elementUtil.ts';
import { useAppDispatch } from '../../store/storeHooks.ts';
import { classNames } from '../../utils/classNames.ts';
import { ElementText } from '../documentEditor/ElementText.tsx';
import { createLazyEditor } from '../documentEditor/lazyEditor.ts';
import { loadTextTools } from '../documentEditor/textToolsLoader.ts';
import { removeBlankCaption, saveCaptionContent, setHideCaption } from './captionActions.ts';
import './Caption.scss';

const lazyCaptionEditor = createLazyEditor(async () => {
  const [{ CaptionLiveEditor }] = await Promise.all([import('./CaptionLiveEditor.tsx'), loadTextTools()]);
  return CaptionLiveEditor;
});

/** A caption that is given the element alone is read-only. */
type CaptionProps = Pick<ElementViewProps, 'element' | 'elementId'> &
  Partial<ElementContainerProps> & {
    /**
     * Decides in place of the rule, which asks for a caption that is switched on, and an element wide enough to be
     * edited.
     */
    captionVisible?: boolean;
    placeholder?: string;
    /** Off where the part above the caption has room below itself already. */
    padTop?: boolean;
    isModalView?: boolean;
    tempSize?: { width?: number };
    onDoubleClick?: MouseEventHandler;
  };

/** The short text under a picture, a file or the like. An element's view hands it its own props. */
export function Caption(props: CaptionProps) {
  const { element, elementId, isEditable = false, padTop = true, placeholder = 'Add a caption' } = props;
  const dispatch = useAppDispatch();
  useEffect(() => {
    if (props.isEditing) dispatch(removeBlankCaption(elementId));
  }, [dispatch, elementId, props.isEditing]);
  if (!(props.captionVisible ?? (getShowCaption(element) && !isElementBelowEditableWidth(props)))) return null;

  const context = { element, isModalView: props.isModalView };
  const editor = { editorId: getCaptionEditorId(context), editorKey: getCaptionEditorKey(context) };
  const states = { 'caption-modified': getContentField(element, 'captionModified'), 'pad-top': padTop };

  function handleEmptyBackspace() {
    dispatch(setHideCaption({ elementId }));
    props.stopEditing?.();
  }

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: a double click is a shortcut of the element's
    <div className={classNames('Caption', states)} onDoubleClick={props.onDoubleClick}>
      <ElementText
        className="CaptionTiptapEditor"
        lazyEditor={lazyCaptionEditor}
        kind="caption"
        place={{ elementId, field: 'caption' }}
        textContent={getCaption(element)}
        placeholder={isEditable ? placeholder : undefined}
        searchQuery={props.filterQuery}
        isEditable={isEditable}
        isEditing={!!props.isEditing && props.currentEditorKey === editor.editorKey}
        isSingleSelected={!!props.isSingleSelected}
        startEditing={(start) => props.startEditing?.({ ...start, ...editor })}
        saveContent={(caption, transactionId) => dispatch(saveCaptionContent({ elementId, caption, transactionId }))}
        onEmptyBackspace={handleEmptyBackspace}
      />
    </div>
  );
}
