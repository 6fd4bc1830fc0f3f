import type { ComponentProps, ReactNode } from 'react';
import {
  getContentField,
  getImage,
  getMedia,
  getShowMedia,
  getUrl,
} from '#common/elements/utils/elementPropertyUtils.ts';
import { getEmbedSource } from '#common/links/embeds.ts';
import { LINK_PREVIEW_SIZE } from '#common/links/linkConstants.ts';
import { toLinkUrl } from '#common/links/linkUtils.ts';
import { IMAGE_TYPES } from '#common/media/mediaConstants.ts';
import { Caption } from '../../components/caption/Caption.tsx';
import { EditableTitle } from '../../components/editableTitle/EditableTitle.tsx';
import { Icon } from '../../components/icons/Icon.tsx';
import { ElementImage } from '../../components/images/ElementImage.tsx';
import { useAppDispatch, useAppSelector } from '../../store/storeHooks.ts';
import { stopEventPropagation } from '../../utils/dom/domUtil.ts';
import { markEventAsHandled } from '../../utils/react/handledEvents.ts';
import { cleanElementAttachment } from '../attachments/attachmentActions.ts';
import { getAttachment } from '../attachments/attachmentsSelector.ts';
import { ElementSheet } from '../ElementSheet.tsx';
import { getMainEditorId, getMainEditorKey } from '../editing/elementEditorUtils.ts';
import type { ElementContainerProps, ElementViewProps } from '../elementViewTypes.ts';
import { ImageDropTarget } from '../image/ImageDropTarget.tsx';
import { RichMedia } from '../richMedia/RichMedia.tsx';
import { getElementCardRenderedWidthPx } from '../utils/elementUtil.ts';
import { LinkEditor } from './LinkEditor.tsx';
import './Link.scss';

const MAX_TITLE_LENGTH = 500;

/** With the view's props alone, the link is read-only. */
export type LinkProps = ElementViewProps & Partial<ElementContainerProps> & { tempSize?: { width: number } };

const LinkAnchor = ({ url, ...props }: ComponentProps<'a'> & { url: string }) => (
  <a
    {...props}
    href={toLinkUrl(url)}
    target="_blank"
    rel="noopener noreferrer nofollow"
    draggable={false}
    onMouseDown={markEventAsHandled}
    onClick={stopEventPropagation}
  />
);

function LinkMedia(props: LinkProps) {
  const { element, elementId, gridSize } = props;
  const dispatch = useAppDispatch();
  const attachment = useAppSelector((state) => getAttachment(state, elementId));
  const source = getEmbedSource(getMedia(element)?.html);
  const picture = getImage(element) && (
    <ElementImage
      {...{ element, attachment, gridSize }}
      imageType={IMAGE_TYPES.LINK}
      widthPx={getElementCardRenderedWidthPx(props)}
      forcedSize={LINK_PREVIEW_SIZE}
      showBrokenIconOnError
      onAttachmentReplaced={() => dispatch(cleanElementAttachment(elementId))}
    />
  );

  return (
    <ImageDropTarget {...props} replaceText={source && 'Replace preview'}>
      {source ? <RichMedia key={source} {...props} source={source} preview={picture} /> : picture}
    </ImageDropTarget>
  );
}

function LinkMetadata({ url, ...props }: LinkProps & { url: string }) {
  const { element, elementId, isEditable = false, filterQuery } = props;
  const editor = { editorId: getMainEditorId({ element }), editorKey: getMainEditorKey({ element }) };
  const isEditing = Boolean(props.isEditing) && props.currentEditorKey === editor.editorKey;
  const title = getContentField<{ title?: unknown }>(element, 'link')?.title;

  // A press that reached the element would end the edit.
  const handlers = isEditing && { onMouseDown: markEventAsHandled };

  return (
    <div className="LinkMetadata" {...handlers}>
      <EditableTitle
        {...{ element, elementId, isEditable, isEditing, filterQuery }}
        initialValue={typeof title === 'string' ? title : URL.parse(toLinkUrl(url) ?? '')?.hostname}
        maxLength={MAX_TITLE_LENGTH}
        isSelected={props.isSingleSelected}
        wrapTitleElement={props.isSingleSelected && isEditable ? null : <LinkAnchor url={url} />}
        selectFirst
        selectAllOnEdit
        onStartEditing={() => props.startEditing?.(editor)}
        onStopEditing={() => props.stopEditing?.()}
      />
    </div>
  );
}

const LinkHeader = ({ url, favicon }: { url: string; favicon?: string | null }) => (
  <div className="LinkHeader">
    {favicon ? <img className="favicon" src={favicon} alt="" /> : <Icon name="link-icon" />}
    <LinkAnchor className="LinkURL" url={url}>
      {url.replace(/^https?:\/\/(www\.)?|\/$/gi, '')}
    </LinkAnchor>
  </div>
);

export function Link({ children, ...props }: LinkProps & { children?: ReactNode }) {
  const { element } = props;
  const url = getUrl(element);

  return (
    <ElementSheet {...props} baseClass="Link">
      {url ? (
        <>
          {getShowMedia(element) && <LinkMedia {...props} />}
          <LinkMetadata {...props} url={url} />
          <LinkHeader url={url} favicon={getContentField<string>(element, 'favicon')} />
          <Caption {...props} padTop={false} />
        </>
      ) : (
        <LinkEditor {...props} />
      )}
      {children}
    </ElementSheet>
  );
}
