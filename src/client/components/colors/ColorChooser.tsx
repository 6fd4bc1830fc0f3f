import { colord, type HsvColor } from 'colord';
import { clamp } from 'es-toolkit';
import { type CSSProperties, type KeyboardEvent, type PointerEvent, useEffect, useRef, useState } from 'react';
import { parseTypedColor } from '#common/colors/colorParser.ts';
import { platformSingleton } from '../../platform/platformSingleton.ts';
import { preventFling } from '../../utils/dom/touchEventUtil.ts';
import { isForInputMethod } from '../../utils/keyboard/keyBindings.ts';
import { StyledButton } from '../buttons/StyledButton.tsx';
import './ColorChooser.scss';

const ARROW_STEPS: Partial<Record<string, [saturation: number, brightness: number]>> = {
  ArrowLeft: [-2, 0],
  ArrowRight: [2, 0],
  ArrowUp: [0, 2],
  ArrowDown: [0, -2],
};

function ShadeArea({ hsv, onChange }: { hsv: HsvColor; onChange: (hsv: HsvColor) => void }) {
  const moveTo = (s: number, v: number) => onChange({ h: hsv.h, s: clamp(s, 0, 100), v: clamp(v, 0, 100) });

  function follow({ currentTarget, clientX, clientY }: PointerEvent) {
    const { left, bottom, width, height } = currentTarget.getBoundingClientRect();
    moveTo(((clientX - left) / width) * 100, ((bottom - clientY) / height) * 100);
  }

  function handlePointerDown(event: PointerEvent) {
    event.currentTarget.setPointerCapture(event.pointerId);
    preventFling(event);
    follow(event);
  }

  function handleKeyDown(event: KeyboardEvent) {
    const step = ARROW_STEPS[event.key];
    if (!step) return;
    event.preventDefault();
    moveTo(hsv.s + step[0], hsv.v + step[1]);
  }

  return (
    <div
      className="shades"
      role="slider"
      tabIndex={0}
      aria-label="Shade"
      aria-valuenow={Math.round(hsv.s)}
      aria-valuetext={`Saturation ${Math.round(hsv.s)}%, brightness ${Math.round(hsv.v)}%`}
      onPointerDown={handlePointerDown}
      onPointerMove={(event) => event.currentTarget.hasPointerCapture(event.pointerId) && follow(event)}
      onKeyDown={handleKeyDown}
    >
      <span className="marker" style={{ left: `${hsv.s}%`, top: `${100 - hsv.v}%` }} />
    </div>
  );
}

type ColorChooserProps = {
  initialColor: string;
  /** Gets every colour that is passed through, as a hexadecimal text. */
  onChange: (color: string) => void;
  onDone: (color: string) => void;
};

export function ColorChooser({ initialColor, onChange, onDone }: ColorChooserProps) {
  // All three forms of the colour are kept: a grey has no hue to go back to, and a half-typed text is no colour yet.
  const [{ hsv, hex, text }, setChoice] = useState(() => {
    const color = colord(initialColor);
    return { hsv: color.toHsv() as HsvColor, hex: color.toHex(), text: color.toHex() };
  });
  const fieldRef = useRef<HTMLInputElement>(null);
  const isUnreadable = !parseTypedColor(text);

  useEffect(() => {
    // On a touch screen the field gets no focus: that would raise a keyboard that the finger has no use for.
    if (platformSingleton.features.isTouch) return;
    // The panel is hidden until it has been placed.
    const frame = requestAnimationFrame(() => fieldRef.current?.select());
    return () => cancelAnimationFrame(frame);
  }, []);

  function handleMove(newHsv: HsvColor) {
    const newHex = colord(newHsv).toHex();
    setChoice({ hsv: newHsv, hex: newHex, text: newHex });
    onChange(newHex);
  }

  function handleTyping(newText: string) {
    const color = parseTypedColor(newText);
    setChoice({ hsv: color?.toHsv() ?? hsv, hex: color?.toHex() ?? hex, text: newText });
    if (color) onChange(color.toHex());
  }

  const finish = () => !isUnreadable && onDone(hex);

  function finishOnEnter(event: KeyboardEvent) {
    if (event.key !== 'Enter' || isForInputMethod(event.nativeEvent)) return;
    event.preventDefault();
    finish();
  }

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: Enter counts in every control inside
    <div
      className="ColorChooser"
      style={{ '--hue': hsv.h, '--chosen': hex } as CSSProperties}
      onKeyDown={finishOnEnter}
    >
      <ShadeArea hsv={hsv} onChange={handleMove} />
      <input
        className="hues"
        type="range"
        aria-label="Hue"
        max={359}
        value={hsv.h}
        onChange={(event) => handleMove({ ...hsv, h: event.target.valueAsNumber })}
      />
      <input
        ref={fieldRef}
        className="color-text"
        aria-label="Color value"
        aria-invalid={isUnreadable}
        spellCheck={false}
        value={text}
        onChange={(event) => handleTyping(event.target.value)}
      />
      <StyledButton className="primary" disabled={isUnreadable} onClick={finish}>
        Done
      </StyledButton>
    </div>
  );
}
