export const LOGIN_SUBMIT = 'LOGIN_SUBMIT';
export const LOGIN_SUCCESS = 'LOGIN_SUCCESS';
export const REGISTER_SUBMIT = 'REGISTER_SUBMIT';
export const REGISTER_SUCCESS = 'REGISTER_SUCCESS';
/** The service has turned the socket away, or closed it. */
export const SESSION_REFUSED = 'SESSION_REFUSED';

export const USER_LOCAL_STORAGE_TOKEN_KEY = 'token';
