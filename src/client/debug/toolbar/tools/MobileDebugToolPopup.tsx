/*
 * Shows the measurements of safe area and keyboard, and offers controls for trying out the mobile
 * layout. The sliders write CSS variables on the body directly, while the switches go through the
 * debug state, where the simulated keyboard, the simulated safe area and the sheet chart pick them
 * up.
 */
import { useState } from 'react';
import { safeAreaSingleton } from '#client/platform/safeArea/safeAreaSingleton.ts';
import { useVirtualKeyboardHeight } from '#client/utils/keyboard/virtualKeyboardHeight.ts';
import { DebugGlobalRangeInput, DebugSection, LabeledSettingsRow } from '../debugInputs.tsx';
import { SheetAnimationChart } from './SheetAnimationChart.tsx';

function DeviceMeasurements() {
  // Read at render without a subscription, so a changed safe area shows only when something else,
  // such as the keyboard height, causes a render.
  const { offset, padding } = safeAreaSingleton.getSafeAreaKeyboard();
  const safeArea = { ...safeAreaSingleton.getSafeArea(), 'keyboard offset': offset, 'keyboard padding': padding };
  const keyboardHeight = useVirtualKeyboardHeight();
  const [maxHeight, setMaxHeight] = useState(0);
  // Setting state during a render is fine here because the condition soon fails: with a maximum of
  // 300 and a keyboard of 336, React renders again with 336, and 336 > 336 is false.
  if (keyboardHeight > maxHeight) setMaxHeight(keyboardHeight);

  const rows = [
    ...Object.entries(safeArea).map(([name, value]) => [`Safe area ${name}`, value]),
    ['Keyboard height', keyboardHeight],
    ['Keyboard max height', maxHeight],
  ];

  return rows.map(([name, value]) => (
    <div key={name} className="button-row">
      <span>{name}:</span>
      {value}
    </div>
  ));
}

/**
 * The prop is both the end of the variable's name and the key in the record of values. The unit is
 * added only when the value is written to the style.
 */
const TIME_SLIDERS = [
  { label: 'Duration', prop: 'duration', unit: 's' },
  { label: 'Delay', prop: 'delay', unit: 's' },
];
const CONTROL_POINT_SLIDERS = [
  { label: 'Point 1 x', prop: 'control-point-1-x', unit: '' },
  { label: 'Point 1 y', prop: 'control-point-1-y', unit: '' },
  { label: 'Point 2 x', prop: 'control-point-2-x', unit: '' },
  { label: 'Point 2 y', prop: 'control-point-2-y', unit: '' },
];

/** Tunes the style variables by which the toolbar follows the keyboard. */
function KeyboardAnimationSliders({ phase, sliders }: { phase: 'reveal' | 'hide'; sliders: typeof TIME_SLIDERS }) {
  // Phase 'reveal' and prop 'duration' give --keyboard-animation-reveal-duration.
  const toVariable = (prop: string) => `--keyboard-animation-${phase}-${prop}`;
  // Parsing drops the unit, so '0.25s' becomes 0.25. The times have to be in seconds to fit the
  // range of the sliders.
  const read = (prop: string) => Number.parseFloat(getComputedStyle(document.body).getPropertyValue(toVariable(prop)));
  // Read once on mount, and kept in state so that the sliders change one lasting object. The tuned
  // values stay on the body after the popup closes, and are read back when it opens again.
  const [values] = useState(() => Object.fromEntries(sliders.map(({ prop }) => [prop, read(prop)])));

  return sliders.map(({ label, prop, unit }) => (
    <DebugGlobalRangeInput
      key={prop}
      {...{ label, prop, min: 0, max: 1, step: 0.01 }}
      globalObject={values}
      onChange={(value) => document.body.style.setProperty(toVariable(prop), value + unit)}
    />
  ));
}

export const MobileDebugToolPopup = () => (
  <>
    <DebugSection title="Device measurements">
      <DeviceMeasurements />
    </DebugSection>
    <div className="DebugPanel">
      <h3>Keyboard animation</h3>
      <DebugSection title="Reveal animation">
        <KeyboardAnimationSliders phase="reveal" sliders={TIME_SLIDERS} />
      </DebugSection>
      <DebugSection title="Reveal Control point">
        <KeyboardAnimationSliders phase="reveal" sliders={CONTROL_POINT_SLIDERS} />
      </DebugSection>
      <DebugSection title="Hide animation">
        <KeyboardAnimationSliders phase="hide" sliders={TIME_SLIDERS} />
      </DebugSection>
      <DebugSection title="Hide Control point">
        <KeyboardAnimationSliders phase="hide" sliders={CONTROL_POINT_SLIDERS} />
      </DebugSection>
    </div>
    <LabeledSettingsRow label="Simulate mobile keyboard" toolProp="simulateMobileKeyboard" color="red" />
    <LabeledSettingsRow
      label="Simulate --capacitor-safe-area-bottom"
      toolProp="simulateCapacitorSafeAreaBottom"
      color="blue"
    />
    <LabeledSettingsRow label="Show sheet snap points" toolProp="showSheetSnapPoints" />
    <LabeledSettingsRow label="Debug sheet drag animation" toolProp="debugSheetDragAnimation" />
    <SheetAnimationChart />
  </>
);
