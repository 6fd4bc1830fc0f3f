let typedEmail: string | undefined;

/** The address follows a visitor from one of the sign-in forms to the next, until they are signed in. */
export const getTypedEmail = () => typedEmail;

export function setTypedEmail(email: string | undefined) {
  typedEmail = email;
}
