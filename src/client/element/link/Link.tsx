import type { ComponentProps, ComponentType, MouseEvent, ReactNode } from 'react';
import type { ElementContent } from '#common/elements/elementModel.ts';
import {
  getContentField,
  getImage,
  getMedia,
  getMediaType,
  getShowCaption,
  getShowMedia,
  getUrl,
} from '#common/elements/utils/elementPropertyUtils.ts';
import { getEmbedSource } from '#common/links/embeds.ts';
import { LINK_PREVIEW_SIZE } from '#common/links/linkConstants.ts';
import { getHostText, toLinkUrl } from '#common/links/linkUtils.ts';
import { MEDIA_TYPES } from '#common/links/richMediaConstants.ts';
import { IMAGE_TYPES } from '#common/media/mediaConstants.ts';
import { Caption } from '../../components/caption/Caption.tsx';
import { Icon } from '../../components/icons/Icon.tsx';
import { ElementImage } from '../../components/images/ElementImage.tsx';
import { openLink } from '../../routing/navigationActions.ts';
import { useAppDispatch } from '../../store/storeHooks.ts';
import { classNames } from '../../utils/classNames.ts';
import { hasCommandModifier } from '../../utils/keyboard/keyboardUtility.ts';
import { markEventAsHandled } from '../../utils/react/handledEvents.ts';
import { toPictureUrl } from '../../utils/storageUrls.ts';
import { useAttachment } from '../attachments/useAttachment.ts';
import { ElementSheet } from '../ElementSheet.tsx';
import type { ElementContainerProps, ElementViewProps } from '../elementViewTypes.ts';
import { ImageDropTarget } from '../image/ImageDropTarget.tsx';
import { MediaTitle } from '../MediaTitle.tsx';
import { RichMedia, type RichMediaProps } from '../richMedia/RichMedia.tsx';
import { SoundMedia } from '../richMedia/SoundMedia.tsx';
import { VideoMedia } from '../richMedia/VideoMedia.tsx';
import { getElementCardRenderedWidthPx } from '../utils/elementUtil.ts';
import { LinkEditor } from './LinkEditor.tsx';
import { LINK_URL_EDITOR_KEY } from './linkActions.ts';
import { hasCurrentPreview } from './linkPreview.ts';
import { toReadableUrl } from './linkTexts.ts';
import './Link.scss';

/** With the view's props alone, the link is read-only. */
export type LinkProps = ElementViewProps &
  Partial<ElementContainerProps> & { tempSize?: { width: number; media?: ElementContent['media'] } };

function LinkAnchor({ url, ...props }: ComponentProps<'a'> & { url: string }) {
  const dispatch = useAppDispatch();
  const href = toLinkUrl(url);

  function handleClick(event: MouseEvent<HTMLElement>) {
    event.stopPropagation();
    if (!href || event.shiftKey) return;
    event.preventDefault();
    // With the focus on the link, the next Return would open it again.
    if (event.detail > 0) event.currentTarget.blur();
    dispatch(openLink(href, { newTab: hasCommandModifier(event) }));
  }

  return (
    <a
      {...props}
      href={href}
      target="_blank"
      rel="noopener noreferrer nofollow"
      draggable={false}
      onMouseDown={markEventAsHandled}
      onClick={handleClick}
    />
  );
}

function LinkImage(props: LinkProps) {
  const { element, elementId, gridSize } = props;
  const upload = useAttachment(elementId);

  return (
    getImage(element) && (
      <ElementImage
        {...{ element, gridSize }}
        {...upload}
        imageType={IMAGE_TYPES.LINK}
        widthPx={getElementCardRenderedWidthPx(props)}
        forcedSize={LINK_PREVIEW_SIZE}
        showBrokenIconOnError
      />
    )
  );
}

const MEDIA_COMPONENTS: Partial<Record<string, ComponentType<RichMediaProps>>> = {
  [MEDIA_TYPES.VIDEO]: VideoMedia,
  [MEDIA_TYPES.AUDIO]: SoundMedia,
  [MEDIA_TYPES.MAP]: RichMedia,
  [MEDIA_TYPES.RICH]: RichMedia,
};

/** The player of the link's media. Nothing for those that cannot be played here: the link then shows its picture. */
function getMediaComponent({ element }: LinkProps) {
  const { html, url } = getMedia(element) ?? {};
  return (getEmbedSource(html) ?? url) && MEDIA_COMPONENTS[getMediaType(element) ?? ''];
}

function LinkMediaElement(props: LinkProps) {
  const MediaComponent = getMediaComponent(props);
  const picture = <LinkImage {...props} />;
  return MediaComponent ? <MediaComponent key={getUrl(props.element)} {...props} preview={picture} /> : picture;
}

const LinkMedia = (props: LinkProps) =>
  getShowMedia(props.element) && (
    <ImageDropTarget
      {...props}
      className="LinkMedia LinkImage"
      replaceText={getMediaComponent(props) && 'Replace preview'}
    >
      <LinkMediaElement {...props} />
    </ImageDropTarget>
  );

function LinkMetadata({ url, ...props }: LinkProps & { url: string }) {
  const { element } = props;
  const title = hasCurrentPreview(element) && getContentField<{ title?: unknown }>(element, 'link')?.title;

  return (
    <MediaTitle
      {...props}
      className={classNames('LinkMetadata', { 'no-caption': !getShowCaption(element) })}
      initialValue={typeof title === 'string' ? title : getHostText(url)}
      wrapTitleElement={props.isSingleSelected && props.isEditable ? null : <LinkAnchor url={url} />}
    />
  );
}

const LinkHeader = ({ url, favicon }: { url: string; favicon?: unknown }) => (
  <div className="LinkHeader">
    <span className="favicon-container">
      {typeof favicon === 'string' ? (
        <img className="favicon" src={toPictureUrl(favicon)} alt="" />
      ) : (
        <Icon name="link-icon" />
      )}
    </span>
    <LinkAnchor className="LinkURL" url={url}>
      {toReadableUrl(toLinkUrl(url) ?? url)}
    </LinkAnchor>
  </div>
);

export function Link({ children, ...props }: LinkProps & { children?: ReactNode }) {
  const { element } = props;
  const url = getUrl(element);
  const isEditingUrl = props.isEditing && props.currentEditorKey === LINK_URL_EDITOR_KEY;
  const isCurrent = hasCurrentPreview(element);

  return (
    <ElementSheet {...props} baseClass="Link LinkContainer">
      {url && isCurrent && <LinkMedia {...props} />}
      {url && !isEditingUrl ? (
        <>
          <LinkMetadata {...props} url={url} />
          <LinkHeader url={url} favicon={isCurrent && getContentField(element, 'favicon')} />
        </>
      ) : (
        <LinkEditor key={url} {...props} />
      )}
      {url && <Caption {...props} padTop={false} />}
      {children}
    </ElementSheet>
  );
}
