import { changeNativeTheme } from '#client/hybridApp/hybridAppActions.ts';
import type { AppStore } from '#client/store/createAppStore.ts';
import { THEMES } from '#client/theme/themeConstants.ts';
import type { Host } from '../host/hostTypes.ts';

type ThemeHost = Pick<Host, 'prefersDark'>;

const getTheme = async (host: ThemeHost) => ((await host.prefersDark()) ? THEMES.DARK : THEMES.LIGHT);

/** Tells the store the system's theme, once. */
export async function attachNativeThemeEvents({ store, host }: { store: AppStore; host: ThemeHost }) {
  store.dispatch(changeNativeTheme(await getTheme(host)));
}
