import { modalClosed } from '#client/components/modal/modalActions.ts';
import { getIsModalOpen } from '#client/components/modal/modalSelector.ts';
import { ROUTE_PATHS } from '#client/routing/routePaths.ts';
import { navigateBack, navigateForward, push } from '#client/routing/routingActions.ts';
import { getLocationPathname } from '#client/routing/routingSelector.ts';
import type { RootState } from '#client/store/storeTypes.ts';
import { getCurrentUserId } from '#client/user/currentUserSelector.ts';
import { getAppUrl } from '#client/utils/getAppUrl.ts';
import { getHelpCenterUrl } from '#client/utils/linkConstants.ts';
import { LOGOUT } from '#common/auth/authConstants.ts';
import { APP_NAME } from '#common/config/clientConfig.ts';
import { toggleSpellCheck } from '#common/electron/electronActions.ts';
import type { Host, HostWindow, MenuEntry } from './host/hostTypes.ts';
import type { ShellDispatch } from './store/createDispatch.ts';
import { readSpellCheckStatus, storeSpellCheckStatus } from './store/spellCheckStatus.ts';

type MenuSetting = { host: Pick<Host, 'settings' | 'openExternal'>; window: HostWindow };

export function buildAppMenu(
  dispatch: ShellDispatch,
  getState: () => RootState,
  { host, window }: MenuSetting,
): MenuEntry[] {
  function setSpellCheck({ checked }: { checked: boolean }) {
    storeSpellCheckStatus(host.settings, checked);
    dispatch(toggleSpellCheck(checked));
  }

  /** The store starts anew only when the old page has handed over its last typing, which a guest could not save. */
  const reload = () =>
    window.reload(() => dispatch({ type: LOGOUT, userId: getCurrentUserId(getState()), force: true, sync: false }));

  /** The menu takes the keys before the page could close its modal by them. */
  const goBack = () => dispatch(getIsModalOpen(getState()) ? modalClosed() : navigateBack());

  const applicationMenu: MenuEntry = {
    label: APP_NAME,
    submenu: [
      { label: 'Preferences', accelerator: 'CmdOrCtrl+,', click: () => dispatch(push(ROUTE_PATHS.ACCOUNT_SETTINGS)) },
      'separator',
      { role: 'quit' },
    ],
  };

  return [
    ...(process.platform === 'darwin' ? [applicationMenu] : []),
    {
      label: 'File',
      submenu: [
        {
          label: 'Copy Board URL',
          accelerator: 'CmdOrCtrl+L',
          click: () => window.copyText(getAppUrl() + getLocationPathname(getState())),
        },
        'separator',
        { role: 'close' },
      ],
    },
    {
      label: 'Edit',
      submenu: [
        { role: 'undo' },
        { role: 'redo' },
        'separator',
        { role: 'cut' },
        { role: 'copy' },
        { role: 'paste' },
        { role: 'pasteandmatchstyle' },
        { role: 'delete' },
        { role: 'selectall' },
        'separator',
        { label: 'Check Spelling', checked: readSpellCheckStatus(host.settings), click: setSpellCheck },
      ],
    },
    {
      label: 'View',
      submenu: [
        { label: 'Reload', accelerator: 'CmdOrCtrl+R', click: reload },
        { label: 'Toggle Developer Tools', accelerator: 'CmdOrCtrl+Alt+I', click: window.toggleDevTools },
        'separator',
        { role: 'resetzoom' },
        { role: 'zoomin' },
        { role: 'zoomout' },
        'separator',
        { role: 'togglefullscreen' },
      ],
    },
    {
      label: 'History',
      submenu: [
        { label: 'Back', accelerator: 'CmdOrCtrl+[', click: goBack },
        { label: 'Forward', accelerator: 'CmdOrCtrl+]', click: () => dispatch(navigateForward()) },
      ],
    },
    { role: 'window', submenu: [{ role: 'minimize' }] },
    { role: 'help', submenu: [{ label: 'Help center', click: () => host.openExternal(getHelpCenterUrl()) }] },
  ];
}
