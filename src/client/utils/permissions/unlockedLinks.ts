import { compact } from 'es-toolkit';
import { withSessionStorage } from '../../device/deviceSessionService.ts';

const UNLOCKED_LINKS_KEY = 'quorvine.unlockedLinks';

/** The tokens that prove the passwords given in this tab, joined as the service reads them. */
export const getUnlockedLinks = () => withSessionStorage((storage) => storage.getItem(UNLOCKED_LINKS_KEY));

/** Spares a guest, whom the service does not know again, the question for the password after each reload. */
export const keepUnlockedLink = (token: string) =>
  withSessionStorage((storage) =>
    storage.setItem(UNLOCKED_LINKS_KEY, compact([storage.getItem(UNLOCKED_LINKS_KEY), token]).join()),
  );

export const forgetUnlockedLinks = () => withSessionStorage((storage) => storage.removeItem(UNLOCKED_LINKS_KEY));
