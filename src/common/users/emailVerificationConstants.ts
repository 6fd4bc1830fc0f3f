/** The `errorCode` in the address of the failure page. */
export const EMAIL_VERIFICATION_ERRORS = { CODE_REQUIRED: 1, CODE_INVALID: 2, USER_NO_LONGER_EXISTS: 3 } as const;
