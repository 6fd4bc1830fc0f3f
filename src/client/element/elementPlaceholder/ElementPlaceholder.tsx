import { BACKGROUND_COLORS } from '#common/colors/colorConstants.ts';
import type { ImQVElement } from '#common/elements/elementModel.ts';
import { isIconViewLike } from '#common/elements/utils/elementDisplayUtils.ts';
import { getBackground, getImage } from '#common/elements/utils/elementPropertyUtils.ts';
import { isImage } from '#common/elements/utils/elementTypeUtils.ts';
import { classNames } from '../../utils/classNames.ts';
import { toCssUrl } from '../../utils/cssUtil.ts';
import { getDomElementId } from '../../utils/dom/domUtil.ts';
import { toPictureUrl } from '../../utils/storageUrls.ts';
import { getColorCssValue } from '../utils/elementColorStyleUtils.ts';
import './ElementPlaceholder.scss';

function getPlaceholderBackground(element: ImQVElement) {
  const thumbnail = isImage(element) && getImage(element)?.thumb;
  if (thumbnail) return `${toCssUrl(toPictureUrl(thumbnail))} center / cover`;
  return getColorCssValue(getBackground(element)?.color, BACKGROUND_COLORS) ?? undefined;
}

type ElementPlaceholderProps = { elementId: string; element: ImQVElement; height: number };

/** A blank sheet in an element's place. It carries the element's DOM id, so that it can be scrolled to. */
export function ElementPlaceholder({ elementId, element, height }: ElementPlaceholderProps) {
  const isIconLike = isIconViewLike(element);
  return (
    <div
      id={getDomElementId(elementId)}
      className={classNames('ElementPlaceholder', { 'icon-view-placeholder': isIconLike })}
      style={{ height, background: isIconLike ? undefined : getPlaceholderBackground(element) }}
    />
  );
}
