import { type ComponentProps, type ReactNode, useState } from 'react';
import { StyledButton } from '../../components/buttons/StyledButton.tsx';
import { classNames } from '../../utils/classNames.ts';
import { useAdminAction } from '../adminRequests.ts';
import { RequestStatus } from './AdminDashboardMessageBox.tsx';

/** The values by field name. A checkbox has one only while it is ticked. */
export type FormValues = Partial<Record<string, string>>;

type AdminDashboardFormProps = {
  onSubmit: (values: FormValues) => Promise<unknown>;
  submitLabel?: string;
  successMessage?: string;
  /** The button rests until every required field is filled in. */
  waitsForInput?: boolean;
  className?: string;
  children: ReactNode;
};

const readValues = (form: HTMLFormElement): FormValues =>
  Object.fromEntries([...new FormData(form)].map(([name, value]) => [name, String(value)]));

/** What was typed stays after a refusal, beside the reason for it. */
export function AdminDashboardForm({
  onSubmit,
  submitLabel = 'Submit',
  successMessage,
  waitsForInput = false,
  className,
  children,
}: AdminDashboardFormProps) {
  const { busy, done, error, run } = useAdminAction();
  const [isWaiting, setIsWaiting] = useState(waitsForInput);

  return (
    <form
      className={classNames('AdminDashboardForm AdminDashboardSimpleForm', className)}
      onInput={(event) => waitsForInput && setIsWaiting(!event.currentTarget.checkValidity())}
      onSubmit={(event) => {
        event.preventDefault();
        const values = readValues(event.currentTarget);
        void run(() => onSubmit(values));
      }}
    >
      {children}
      <div className="submit-area">
        <StyledButton className="primary" type="submit" busy={busy} disabled={busy || isWaiting}>
          {submitLabel}
        </StyledButton>
        <output className="success">{done && successMessage && `\u2714\uFE0E ${successMessage}`}</output>
      </div>
      <RequestStatus error={error} />
    </form>
  );
}

export const AdminField = ({ label, ...props }: ComponentProps<'input'> & { label: string }) => (
  <label className={props.type === 'checkbox' ? 'AdminField checkbox' : 'AdminField'}>
    <span>{label}</span>
    <input autoComplete="off" {...props} />
  </label>
);

type AdminSelectProps = ComponentProps<'select'> & {
  label: string;
  /** Values, or their texts by value. Values that are numbers keep their order only in a map. */
  options: readonly string[] | Record<string, string> | Map<string, string>;
};

function toEntries(options: AdminSelectProps['options']) {
  if (options instanceof Map) return [...options];
  return Array.isArray(options) ? options.map((value: string) => [value, value]) : Object.entries(options);
}

export function AdminSelect({ label, options, ...props }: AdminSelectProps) {
  return (
    <label className="AdminField">
      <span>{label}</span>
      <select {...props}>
        {toEntries(options).map(([value, text]) => (
          <option key={value} value={value}>
            {text}
          </option>
        ))}
      </select>
    </label>
  );
}
