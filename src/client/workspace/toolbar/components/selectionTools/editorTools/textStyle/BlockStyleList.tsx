import { sendAmplitudeEvent } from '#client/analytics/analyticsGateway.ts';
import { Button } from '#client/components/buttons/Button.tsx';
import { Icon } from '#client/components/icons/Icon.tsx';
import { ShortcutKeyGroup } from '#client/components/shortcuts/ShortcutKeyGroup.tsx';
import { classNames } from '#client/utils/classNames.ts';
import type { BlockStyleName } from '../formatters/textFormatter.ts';
import { useTextFormat } from '../formatters/useTextFormatter.ts';
import './BlockStyleList.scss';

type BlockStyle = { name: string; style: BlockStyleName; shortcut: string[] };

const BLOCK_STYLES: BlockStyle[] = [
  { name: 'Large heading', style: 'header-one', shortcut: ['cmd', 'shift', '1'] },
  { name: 'Heading', style: 'header-two', shortcut: ['cmd', 'shift', '2'] },
  { name: 'Normal text', style: 'unstyled', shortcut: ['cmd', 'shift', '0'] },
  { name: 'Small text', style: 'small-text', shortcut: ['cmd', 'shift', '9'] },
  { name: 'Code', style: 'code-block', shortcut: ['cmd', '.'] },
  { name: 'Quote', style: 'blockquote', shortcut: ['cmd', 'shift', 'B'] },
];

function TextStyleEntry({ name, style, shortcut }: BlockStyle) {
  const { isActive, apply } = useTextFormat((formatter) => formatter.blockStyle(style));

  function handleSelect() {
    if (isActive) return;
    apply();
    if (style === 'code-block') sendAmplitudeEvent({ eventType: 'Text style toggle', eventProperties: { style } });
  }

  return (
    <Button
      className={classNames('TextStyleEntry', { active: isActive })}
      aria-label={name}
      aria-pressed={isActive}
      onClickFn={handleSelect}
    >
      <span className={classNames('block-style-text', style)}>{name}</span>
      {isActive ? <Icon name="block-style-tick" /> : <ShortcutKeyGroup shortcut={shortcut} size="small" preferSymbol />}
    </Button>
  );
}

export const BlockStyleList = () => (
  <div className="BlockStyleList block-styles">
    {BLOCK_STYLES.map((style) => (
      <TextStyleEntry key={style.name} {...style} />
    ))}
  </div>
);
