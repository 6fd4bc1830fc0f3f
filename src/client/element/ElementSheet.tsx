import type { CSSProperties, ReactNode } from 'react';
import { BACKGROUND_COLORS } from '#common/colors/colorConstants.ts';
import { getBackground, getColor, getSecondaryColor } from '#common/elements/utils/elementPropertyUtils.ts';
import { ColorBar } from '../components/colors/ColorBar.tsx';
import { IconLight } from '../components/icons/Icon.tsx';
import { getDomElementId } from '../utils/dom/domUtil.ts';
import type { ElementEvents, ElementViewProps } from './elementViewTypes.ts';
import { SheetReactions } from './reactions/SheetReactions.tsx';
import { getBackgroundColorClasses, getColorCssValue } from './utils/elementColorStyleUtils.ts';
import { type ElementClassProps, elementClassNames, getElementCardRenderedWidthPx } from './utils/elementUtil.ts';
import './ElementSheet.scss';

type ElementSheetProps = ElementViewProps &
  ElementClassProps & {
    /** The name of the type's view. */
    baseClass: string;
    /** The events of the element. A read-only view has none. */
    elementEvents?: ElementEvents;
    /** Whether the view has a place of its own for the reactions. */
    hasInnerReactions?: boolean;
    /** Whether another node stands for the element on the board. */
    isInPopup?: boolean;
    children: ReactNode;
  };

/** The paper of a card-like element: its width, colours and rings. A type's view hands it its own props. */
export function ElementSheet(props: ElementSheetProps) {
  const { elementId, element, elementEvents, inList, transparent } = props;
  const paperColor = transparent ? undefined : getBackground(element)?.color;
  const paper = getColorCssValue(paperColor, BACKGROUND_COLORS);
  const stripColor = getColor(element);
  const hasStrip = !transparent && getColorCssValue(stripColor) !== null;

  const style = {
    width: inList ? undefined : getElementCardRenderedWidthPx(props),
    '--ws-element-background-primary': paper,
    '--ws-element-primary': paper && getColorCssValue(getSecondaryColor(element)),
  } as CSSProperties;

  return (
    <div
      // A copy, such as the one that follows a drag, has no id: it stands beside the element itself.
      id={
        elementEvents && !props.isInPopup && !props.isFocusedForegroundElement ? getDomElementId(elementId) : undefined
      }
      className={elementClassNames(`${props.baseClass} ElementSheet drag-handle`, props, {
        ...(paper && getBackgroundColorClasses(paperColor)),
        'has-strip': hasStrip,
        'background-color-target background-color-contrast-target': props.isSelected,
      })}
      style={style}
      {...elementEvents}
    >
      {props.children}
      {!props.hasInnerReactions && <SheetReactions {...props} />}
      {/* A selected sheet has an unseen strip, on which a colour can be tried out. */}
      {(hasStrip || props.isSelected) && (
        <ColorBar colorName={hasStrip ? stripColor : null} isSelected={props.isSelected} isEditing={props.isEditing} />
      )}
      {props.isLocked && props.isSelected && !props.isEditing && (
        <span className="lock-mark" role="img" aria-label="Locked">
          <IconLight name="lock" />
        </span>
      )}
    </div>
  );
}
