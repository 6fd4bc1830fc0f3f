/*
 * Supplies the parts from which tool popups are built: switches, sliders, folding sections and a
 * JSON view. Switches and sliders learn their tool from the context and must stand inside its
 * provider. A switch keeps its state in the store, whereas a slider changes a plain object and
 * uses the store only to get itself rendered again.
 */
import { createContext, type ReactNode, useContext } from 'react';
import { ToggleInput } from '../../components/form/fields/ToggleInput.tsx';
import { selectIsMobileAppMode } from '../../platform/platformSelector.ts';
import { useAppDispatch, useAppSelector } from '../../store/storeHooks.ts';
import { updateDebugTool } from '../debugActions.ts';
import type { DebugToolName } from '../debugConstants.ts';
import { debugToolProperties, debugToolProperty } from '../debugStateSelector.ts';

export const DebugContext = createContext<DebugToolName | null>(null);

function useToolName() {
  const toolName = useContext(DebugContext);
  // The context defaults to null, so a misplaced input fails on its first render instead of
  // updating a tool without a name.
  if (!toolName) throw new Error('A debug input belongs in the popup of a debug tool');
  return toolName;
}

type SwitchRowProps = {
  label: string;
  toolProp: string;
  /** The colour of the marker that it switches on. */
  color?: string;
  /** Other switches that go with it. */
  alsoSets?: string[];
};

/** A switch for one property of the tool. */
export function LabeledSettingsRow({ label, toolProp, color, alsoSets = [] }: SwitchRowProps) {
  const dispatch = useAppDispatch();
  const toolName = useToolName();
  const active = useAppSelector(debugToolProperty(toolName, toolProp));
  // The switch shows the state of toolProp alone, but writes the others along with it. With
  // toolProp 'a' and alsoSets ['b'], switching on sends a and b as true, and switching off sends
  // both as false.
  const setTo = (isOn: boolean) => Object.fromEntries([toolProp, ...alsoSets].map((name) => [name, isOn]));

  return (
    <ToggleInput
      className="LabeledSettingsRow"
      label={
        <>
          {color && <span className="color-legend" style={{ background: color }} />}
          {label}
        </>
      }
      active={active}
      onChange={({ target }) => dispatch(updateDebugTool({ toolName, ...setTo(target.checked) }))}
    />
  );
}

type RangeInputProps<Field extends string> = {
  label: string;
  details?: string;
  /**
   * Changed in place, so the caller must pass the same object on every render.
   */
  globalObject: Record<Field, number>;
  prop: Field;
  min: number;
  max: number;
  step: number;
  onChange?: (value: number) => void;
};

/** A slider that writes straight into a record of tuning values. Those last until the page is loaded again. */
export function DebugGlobalRangeInput<Field extends string>(props: RangeInputProps<Field>) {
  // What is left in range is min, max and step, which go straight onto the input.
  const { label, details, globalObject, prop, onChange, ...range } = props;
  const dispatch = useAppDispatch();
  const toolName = useToolName();
  const isDesktop = !useAppSelector(selectIsMobileAppMode);
  // Every move stamps the tool, which draws the new value.
  useAppSelector(debugToolProperties(toolName));

  // The value must be written before the dispatch, since the render that follows reads it from the
  // object. React does not notice the write itself, and without the dispatch the slider would jump
  // back to its old value.
  function setValue(value: number) {
    globalObject[prop] = value;
    onChange?.(value);
    dispatch(updateDebugTool({ toolName }));
  }

  return (
    <label className="DebugGlobalRangeInput DebugRangeInput">
      <span>
        {label} {details && isDesktop && <span className="details">{details}</span>}
      </span>
      <input
        {...range}
        type="range"
        value={globalObject[prop]}
        onChange={({ target }) => setValue(target.valueAsNumber)}
      />
      <span className="value" aria-hidden>
        {globalObject[prop]}
      </span>
    </label>
  );
}

export const DebugSection = ({ title, open, children }: { title: string; open?: boolean; children: ReactNode }) => (
  <details className="DebugSection" open={open}>
    <summary>{title}</summary>
    {children}
  </details>
);

/**
 * Undefined has no JSON form and leaves the box empty, while null is shown as the word null.
 */
export const DebugJson = ({ label, className, value }: { label: string; className?: string; value: unknown }) => (
  <textarea className={className} aria-label={label} readOnly value={JSON.stringify(value, null, 2) ?? ''} />
);
