import { type CSSProperties, useState } from 'react';
import { BoardIconType } from '#common/icons/iconConstants.ts';
import { getIconFetching, getIconString, getIconSvg, isPlainDrawing, type MaybeIcon } from '#common/icons/iconUtils.ts';
import { splitLetters } from '#common/utils/stringUtil.ts';
import { classNames } from '../../utils/classNames.ts';
import { Spinner } from '../loaders/Spinner.tsx';
import { STRING_ICON_MAX_LENGTH } from './elementIconUtils.ts';
import './ElementIcon.scss';

const BASE64 = /^[A-Za-z0-9+/]+=*$/;

function holdsShapes(svg: string) {
  try {
    return BASE64.test(svg) && isPlainDrawing(atob(svg));
  } catch {
    return false;
  }
}

/** The picture is a mere stencil for the text colour. Its markup never enters the page, so it can load nothing. */
function SVGIcon({ svg, className }: { svg: string; className?: string }) {
  if (!holdsShapes(svg)) return null;
  const maskImage = `url(data:image/svg+xml;base64,${svg})`;
  return <div className={classNames('Icon SVGIcon', className)} style={{ maskImage }} />;
}

function StringIcon({ string, className }: { string: string; className?: string }) {
  const letters = splitLetters(string).slice(0, STRING_ICON_MAX_LENGTH);
  return (
    <div className={classNames('Icon StringIcon', className)} aria-hidden="true">
      <div className={`string-icon-${letters.length}`} dir="auto">
        {letters.map((letter, index) => (
          <span key={index}>{letter}</span>
        ))}
      </div>
    </div>
  );
}

type ElementIconProps = {
  icon: MaybeIcon;
  /** Shows a spinner while a picture is being looked for. */
  showLoading?: boolean;
  /** Fades in what follows the spinner. */
  enableFade?: boolean;
};

export function ElementIcon({ icon, showLoading, enableFade }: ElementIconProps) {
  const isLoading = showLoading && getIconFetching(icon);
  const [hasWaited, setHasWaited] = useState(false);
  if (isLoading && !hasWaited) setHasWaited(true);
  if (isLoading) return <Spinner strokeWeightMultiplier={2} />;

  const className = hasWaited && enableFade ? 'faded' : undefined;
  const svg = getIconSvg(icon);
  if (svg) return <SVGIcon svg={svg} className={className} />;
  const string = getIconString(icon);
  return string ? <StringIcon string={string} className={className} /> : null;
}

type ElementIconBaseProps = ElementIconProps & {
  isDarkBackground?: boolean;
  isSelected?: boolean;
  /** A CSS colour for the drawing. */
  secondaryColor?: string | null;
};

/** A square of 1em: set the font size to size it. */
export function ElementIconBase({ isDarkBackground, isSelected, secondaryColor, ...props }: ElementIconBaseProps) {
  const className = classNames('ElementIcon', isDarkBackground ? 'light' : 'dark', {
    [BoardIconType.SVG]: Boolean(getIconSvg(props.icon)),
    [BoardIconType.STRING]: !getIconSvg(props.icon) && Boolean(getIconString(props.icon)),
    'dual-color': Boolean(secondaryColor),
    'color-contrast-target': isSelected,
  });
  return (
    <div className={className} style={{ '--element-icon-color': secondaryColor } as CSSProperties}>
      <ElementIcon {...props} />
    </div>
  );
}
