import type { ReactNode } from 'react';
import { type FieldRenderProps, type UseFieldConfig, useField } from 'react-final-form';
import type { FieldDefinition, FieldError } from '#common/validation/validationTypes.ts';
import { validateField } from '#common/validation/validationUtil.ts';
import { getError } from './formState.ts';

type FinalFieldProps<Value> = UseFieldConfig & {
  field: FieldDefinition;
  children: (state: FieldRenderProps<Value> & { display: { error?: FieldError } }) => ReactNode;
};

export function FinalField<Value = string>({ field, children, ...config }: FinalFieldProps<Value>) {
  const state = useField<Value>(field.name, { type: field.type, validate: validateField(field), ...config });
  return children({ ...state, display: { error: getError(state.meta) } });
}
