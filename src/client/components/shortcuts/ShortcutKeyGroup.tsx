/*
 * Draws a shortcut as a row of `kbd` elements, one per key name. The group hands its look on to
 * each key, which reads the platform from the store and converts its name for display.
 */
import { isPlatformMac } from '../../platform/platformDetailsUtils.ts';
import { getPlatformDetailsSelector } from '../../platform/platformSelector.ts';
import { useAppSelector } from '../../store/storeHooks.ts';
import { classNames } from '../../utils/classNames.ts';
import { convertKeyToEnvironment, convertKeyToEnvironmentSymbol, shiftUp } from './shortcutKeyUtils.ts';
import './ShortcutKeyGroup.scss';

type KeyLook = { size?: 'normal' | 'small'; preferSymbol?: boolean };

function ShortcutKey({ size = 'normal', preferSymbol, children: key }: KeyLook & { children: string }) {
  const isMac = useAppSelector((state) => isPlatformMac(getPlatformDetailsSelector(state)));
  // With `preferSymbol`, "shift" becomes "⇧", one character, and gets the class `char`. Without
  // it, "shift" stays as it is and gets `shortcut-long`.
  const text = (preferSymbol ? convertKeyToEnvironmentSymbol : convertKeyToEnvironment)(key, isMac);
  return (
    <kbd
      className={classNames('ShortcutKey shortcut-key', `shortcut-${size}`, {
        char: text.length === 1,
        'shortcut-long': text.length > 1,
        'shift-up': shiftUp(key),
      })}
      title={text === key ? undefined : key}
    >
      {text}
    </kbd>
  );
}

/**
 * Key names double as React keys, so a shortcut must not hold the same name twice.
 */
export const ShortcutKeyGroup = ({ shortcut, ...look }: KeyLook & { shortcut?: readonly string[] }) =>
  shortcut && (
    <span className="ShortcutKeyGroup shortcut-key-group">
      {shortcut.map((key) => (
        <ShortcutKey key={key} {...look}>
          {key}
        </ShortcutKey>
      ))}
    </span>
  );
