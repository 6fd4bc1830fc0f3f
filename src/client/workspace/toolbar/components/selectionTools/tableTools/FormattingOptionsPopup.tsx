/*
 * Draws the formatting controls of a table cell type (decimals, currency, date and time), each
 * section appearing when the type's definition names its option. The sections keep no values
 * themselves: they show what the type prop holds and report a change through onChange as an object
 * with just the changed options, so the caller has to merge it and pass the new type back in.
 * Formats and currency displays are listed as samples, written by the cell formatters in the
 * user's locale. The sections sit in a floating panel beside the type's button, or are returned
 * bare inside a toolbar popup frame.
 */
import { kebabCase, uniqBy } from 'es-toolkit';
import { type FormEvent, type SyntheticEvent, useContext, useMemo, useRef } from 'react';
import { CheckboxInput } from '#client/components/form/fields/CheckboxInput.tsx';
import { NumberInput } from '#client/components/form/fields/NumberInput.tsx';
import { SimpleSelectInput } from '#client/components/form/fields/SimpleSelectInput.tsx';
import { FloatingPanel } from '#client/components/tooltips/FloatingPanel.tsx';
import { TooltipAlignment, TooltipPosition } from '#client/components/tooltips/tooltipConstants.ts';
import { useAppSelector } from '#client/store/storeHooks.ts';
import { getCurrentUserLocale } from '#client/user/userLocaleSelector.ts';
import { getCurrencyList } from '#client/utils/currencyUtils.ts';
import { keepFocusFromButtons } from '#client/utils/dom/domUtil.ts';
import { AUTO_DECIMALS, CELL_TYPE_DEFINITIONS, MAX_DECIMALS } from '#common/table/cellTypes/cellTypeDefinitions.ts';
import { toDateNumber, toDayFraction } from '#common/table/cellTypes/dateNumbers.ts';
import {
  CELL_DATE_FORMATS,
  CELL_TIME_FORMATS,
  formatCellValue,
  formatDatePart,
  formatTimePart,
} from '#common/table/cellTypes/formatCellValue.ts';
import type {
  CellCurrencyDisplay,
  CellFormattingOption,
  CellFormattingOptions,
  CellTypeObject,
} from '#common/table/tableTypes.ts';
import { ToolbarPopupFrameContext } from '../../toolbarPopup/ToolbarPopup.tsx';

type OptionsProps = { type: CellTypeObject; onChange: (options: CellFormattingOptions) => void };
type SectionProps = OptionsProps & { locale: string };

/**
 * The whole part is the day and the fraction the time of day. A day of 29 can't be taken for a
 * month, and hour 13 reads differently on a 12-hour and a 24-hour clock, so the samples tell the
 * formats apart.
 */
const SAMPLE_DATE = toDateNumber(2016, 2, 29) + toDayFraction(13, 24, 56);
const SAMPLE_AMOUNT = 1000;
const CURRENCY_DISPLAYS: CellCurrencyDisplay[] = ['narrowSymbol', 'symbol', 'code', 'name'];

/**
 * Tests for the key, not its value, so an option listed with a falsy setting still counts. Without
 * the empty object, "in" would throw for a type that has no formatting options.
 */
const hasOption = ({ name }: CellTypeObject, option: CellFormattingOption) =>
  option in (CELL_TYPE_DEFINITIONS[name].formattingOptions ?? {});

type SwitchProps = OptionsProps & { option: 'thousandsSeparator' | 'accounting' | 'timeInBrackets'; label: string };

/**
 * Yields false for a type without the option, which React renders as nothing, so sections can list
 * switches without checking first.
 */
const Switch = ({ type, option, label, onChange }: SwitchProps) =>
  hasOption(type, option) && (
    <CheckboxInput
      name={`cell-${option}`}
      checked={!!type[option]}
      label={<label htmlFor={`cell-${option}`}>{label}</label>}
      onChange={(isOn) => onChange({ [option]: isOn })}
    />
  );

type ChoiceProps<Id> = {
  label: string;
  value?: Id | '';
  options: { id: Id | ''; name: string; disabled?: boolean }[];
  onChoose: (id: Id) => void;
};

/**
 * An unset value becomes '', which selects the entry with that id where the list has one. The cast
 * holds as long as such an entry is disabled, because onChoose would otherwise receive '' as an
 * id.
 */
const Choice = <Id extends string>({ label, value = '', options, onChoose }: ChoiceProps<Id>) => (
  <SimpleSelectInput aria-label={label} value={value} onChange={({ target }) => onChoose(target.value as Id)}>
    {options.map(({ id, name, disabled }) => (
      <option key={id} value={id} disabled={disabled}>
        {name}
      </option>
    ))}
  </SimpleSelectInput>
);

function DecimalFormatOptions(props: OptionsProps) {
  const {
    type: { decimals = AUTO_DECIMALS },
    onChange,
  } = props;
  // "Auto" lies one step below 0.
  const count = decimals === AUTO_DECIMALS ? -1 : Number(decimals);

  // Takes typed text as well as steps from the buttons. Clearing the field or stepping down from 0
  // gives -1, stored as AUTO_DECIMALS; stepping up from Auto gives -1 + 1 = 0, stored as the
  // string "0". Fractions, text that is no number and values above MAX_DECIMALS are dropped
  // without a call to onChange.
  function setCount(value: number | string) {
    const next = value === '' ? -1 : Number(value);
    if (Number.isInteger(next) && next <= MAX_DECIMALS) onChange({ decimals: next < 0 ? AUTO_DECIMALS : String(next) });
  }

  return (
    <>
      <span className="title">Decimals:</span>
      <NumberInput
        aria-label="Decimals"
        placeholder="Auto"
        value={count < 0 ? '' : count}
        minValue={-1}
        maxValue={MAX_DECIMALS}
        showButtons
        onChange={setCount}
        onIncrease={() => setCount(count + 1)}
        onDecrease={() => setCount(count - 1)}
      />
      <Switch {...props} option="thousandsSeparator" label="Thousands separator" />
      <Switch {...props} option="accounting" label="Accounting style" />
    </>
  );
}

function CurrencyFormatOptions({ type, locale, onChange }: SectionProps) {
  const currencies = useMemo(() => getCurrencyList(locale), [locale]);
  // Each display is named by the sample amount written in it. Where two come out alike, as when a
  // currency's narrow and full symbols are the same, uniqBy below keeps the earlier one, so the
  // order of CURRENCY_DISPLAYS decides which is offered.
  const displays = CURRENCY_DISPLAYS.map((id) => ({
    id,
    name: formatCellValue(SAMPLE_AMOUNT, { ...type, currencyDisplay: id }, locale),
  }));

  return (
    <>
      <span className="title">Currency:</span>
      <Choice
        label="Currency"
        value={type.currency}
        options={[{ id: '', name: 'Select currency', disabled: true }, ...currencies]}
        onChoose={(currency) => onChange({ currency })}
      />
      {type.currency && (
        <Choice
          label="Currency display"
          value={type.currencyDisplay}
          options={uniqBy(displays, ({ name }) => name)}
          onChoose={(currencyDisplay) => onChange({ currencyDisplay })}
        />
      )}
    </>
  );
}

function DateFormatOptions(props: SectionProps) {
  const {
    type: { dateFormat, timeFormat },
    locale,
    onChange,
  } = props;
  // A cell has to show the date or the time, so only one of them can be "None".
  const toOption = <Id,>(id: Id, sample: string, other?: string) => ({
    id,
    name: sample || 'None',
    disabled: !sample && other === 'NONE',
  });

  // Each list gets the other list's current format, which is what disables its "None". Choosing a
  // time format also sets hasTime; choosing "None" leaves hasTime out of the change, since
  // spreading false adds nothing.
  return (
    <>
      <span className="title">Date format:</span>
      <Choice
        label="Date format"
        value={dateFormat}
        options={CELL_DATE_FORMATS.map((id) => toOption(id, formatDatePart(SAMPLE_DATE, id, locale), timeFormat))}
        onChoose={(chosen) => onChange({ dateFormat: chosen })}
      />
      <span className="title">Time format:</span>
      <Choice
        label="Time format"
        value={timeFormat}
        options={CELL_TIME_FORMATS.map((id) => toOption(id, formatTimePart(SAMPLE_DATE, id, locale), dateFormat))}
        onChoose={(chosen) => onChange({ timeFormat: chosen, ...(chosen !== 'NONE' && { hasTime: true }) })}
      />
      {timeFormat !== 'NONE' && <Switch {...props} option="timeInBrackets" label="Show time in brackets" />}
    </>
  );
}

/** After a choice by mouse the keys are meant for the cells again. */
function useFocusForCells() {
  // A ref, because noting the last input must not cause a render.
  const lastInput = useRef<string>(undefined);

  function remember({ type }: SyntheticEvent) {
    lastInput.current = type;
  }

  // Runs when a change bubbles up from a control. A list chosen from by mouse loses focus, while a
  // number typed after a click into its field has keydown as the last input, so the field keeps
  // focus for the next digit.
  function giveFocusBack({ target }: FormEvent) {
    if (lastInput.current === 'pointerdown' && target instanceof HTMLElement) target.blur();
  }

  // Meant to be spread on the element around the controls. The capture phase notes the input
  // before the control's own handlers can cause a change.
  return {
    onPointerDownCapture: remember,
    onKeyDownCapture: remember,
    onMouseDown: keepFocusFromButtons,
    onChange: giveFocusBack,
  };
}

/** The options open beside the button of their type; in a sheet, which has no room for that, they stand below it. */
export function FormattingOptionsPopup(props: OptionsProps) {
  const locale = useAppSelector(getCurrentUserLocale);
  const isInSheet = !!useContext(ToolbarPopupFrameContext);
  // Built before the return for sheets, because useFocusForCells is a hook and has to run on every
  // render.
  const content = (
    <div className="FormattingOptionsPopupContent" {...useFocusForCells()}>
      {hasOption(props.type, 'decimals') && <DecimalFormatOptions {...props} />}
      {hasOption(props.type, 'currency') && <CurrencyFormatOptions {...props} locale={locale} />}
      {hasOption(props.type, 'dateFormat') && <DateFormatOptions {...props} locale={locale} />}
    </div>
  );
  if (isInSheet) return content;

  return (
    <FloatingPanel
      className="CellTypeFormattingOptionsPopup light"
      selector={`.CellTypePopup .CellTypeButton.${kebabCase(props.type.name)}`}
      position={TooltipPosition.RIGHT}
      alignment={TooltipAlignment.START}
      showArrow={false}
      pollPosition
    >
      {content}
    </FloatingPanel>
  );
}
