/** The type of a message that marks a field as wrong. */
export const ERROR = 'ERROR';
