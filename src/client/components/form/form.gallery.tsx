import { useState } from 'react';
import { delay } from '#common/utils/lib/delay.ts';
import { EMAIL_FIELD, LOGIN_FIELDS, LOGIN_PASSWORD_FIELD } from '#common/validation/validationConstants.ts';
import { Specimen } from '../../gallery/Specimen.tsx';
import { LinkButton } from '../buttons/LinkButton.tsx';
import { StyledButton } from '../buttons/StyledButton.tsx';
import { AuthErrorMessage } from './AuthErrorMessage.tsx';
import { FinalField } from './FinalField.tsx';
import { FinalForm } from './FinalForm.tsx';
import { FormRow } from './FormRow.tsx';
import { CheckboxInput } from './fields/CheckboxInput.tsx';
import { FormInput } from './fields/FormInput.tsx';
import { NumberInput } from './fields/NumberInput.tsx';
import { SimplePasswordInput } from './fields/SimplePasswordInput.tsx';
import { SimpleSelectInput } from './fields/SimpleSelectInput.tsx';
import { StaticURLField } from './fields/StaticURLField.tsx';
import { StyledFieldInfoText } from './fields/StyledFieldInfoText.tsx';
import { StyledPopupInputContainer } from './fields/StyledPopupInputContainer.tsx';
import { ToggleContents } from './fields/ToggleContents.tsx';
import { ToggleInput } from './fields/ToggleInput.tsx';
import { VisibilityButton } from './fields/VisibilityButton.tsx';
import { shouldDisableSubmitButton } from './formState.ts';
import { formSubmissionExceptionHandler } from './formSubmissionExceptionHandler.ts';
import { SearchClearButton } from './SearchClearButton.tsx';

async function refuse() {
  await delay(600);
  const response = { status: 401, data: { error: { message: 'That email address and password do not match.' } } };
  return formSubmissionExceptionHandler({ form: 'gallery', sensitive: true, reportError: false })({ response });
}

function RefusedForm() {
  const [isVisible, setIsVisible] = useState(false);
  const forgotLink = <LinkButton className="secondary">Forgot your password?</LinkButton>;
  return (
    <FinalForm fields={LOGIN_FIELDS} onSubmit={refuse}>
      {(form) => (
        <>
          <FinalField field={EMAIL_FIELD}>
            {({ input, display }) => (
              <FormRow name={input.name} label="Email address" error={display.error}>
                <FormInput {...input} error={display.error} />
              </FormRow>
            )}
          </FinalField>
          <FinalField field={LOGIN_PASSWORD_FIELD}>
            {({ input, meta, display }) => (
              <FormRow name={input.name} label="Password" error={display.error} HelperElement={forgotLink}>
                {/* biome-ignore lint/complexity/noUselessFragments: the two share one field of the row */}
                <>
                  <FormInput {...input} type={isVisible ? 'text' : 'password'} error={display.error} />
                  <VisibilityButton
                    isVisible={isVisible}
                    isFocused={!!meta.active}
                    onClick={() => setIsVisible(!isVisible)}
                  />
                </>
              </FormRow>
            )}
          </FinalField>
          <AuthErrorMessage primaryError={form.submitError} hide={form.modifiedSinceLastSubmit || form.submitting} />
          <StyledButton
            type="submit"
            className="primary"
            busy={form.submitting}
            disabled={shouldDisableSubmitButton(form)}
          >
            Log in
          </StyledButton>
        </>
      )}
    </FinalForm>
  );
}

function Inputs() {
  const [number, setNumber] = useState<number | string>(2);
  const [password, setPassword] = useState('secret');
  const [search, setSearch] = useState('');
  return (
    <>
      <FormInput name="address" aria-label="Board address" value="Not published" disabled />
      <SimpleSelectInput
        aria-label="Language"
        options={[
          { id: 'en', name: 'English' },
          { id: 'sv', name: 'Svenska' },
        ]}
      />
      <NumberInput
        aria-label="Decimal places"
        value={number}
        minValue={0}
        maxValue={20}
        onChange={setNumber}
        showButtons
      />
      <SimplePasswordInput value={password} onChange={setPassword} />
      <StyledPopupInputContainer>
        <input
          aria-label="Search"
          placeholder="People or teams"
          value={search}
          onChange={(event) => setSearch(event.target.value)}
        />
        <SearchClearButton show canClear={!!search} onClick={() => setSearch('')} />
      </StyledPopupInputContainer>
      <AuthErrorMessage primaryError={{ isNetworkError: true }} />
    </>
  );
}

function Switches() {
  const [isOn, setIsOn] = useState(true);
  const toggle = () => setIsOn(!isOn);
  const renderCheckbox = (name: string, props: { checked: boolean; disabled?: boolean }) => (
    <CheckboxInput {...props} name={name} onChange={toggle} label={<label htmlFor={name}>{name}</label>} />
  );
  return (
    <>
      <ToggleInput label="Read-only link" active={isOn} onChange={toggle} />
      <ToggleContents active={isOn}>
        {isOn && <StaticURLField url="quorvine.example/courtyard?p=8fK2" />}
      </ToggleContents>
      <StyledFieldInfoText>Anyone with the link can look, but not edit.</StyledFieldInfoText>
      <ToggleInput label="The opposite" active={!isOn} onChange={toggle} />
      <ToggleInput label="Disabled" active={isOn} onChange={toggle} disabled />
      {renderCheckbox('Ticked', { checked: isOn })}
      {renderCheckbox('Unticked', { checked: !isOn })}
      {renderCheckbox('Disabled', { checked: isOn, disabled: true })}
    </>
  );
}

export const Forms = () => (
  <>
    <Specimen label="A form that is always refused" stacked>
      <RefusedForm />
    </Specimen>
    <Specimen label="Inputs" stacked>
      <Inputs />
    </Specimen>
    <Specimen label="Switches" stacked>
      <Switches />
    </Specimen>
  </>
);
