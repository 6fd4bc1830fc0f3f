export const APP_BECAME_VISIBLE = 'APP_BECAME_VISIBLE';
export const APP_BECAME_HIDDEN = 'APP_BECAME_HIDDEN';

export const appBecameVisible = () => ({ type: APP_BECAME_VISIBLE }) as const;
export const appBecameHidden = () => ({ type: APP_BECAME_HIDDEN }) as const;
