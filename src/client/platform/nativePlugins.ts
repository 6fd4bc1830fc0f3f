/** What the native phone and tablet apps may offer to the page. */
export type NativePlugins = {
  ScreenOrientation?: { lock(options: { orientation: 'portrait' }): Promise<void>; unlock(): Promise<void> };
  AppStore?: { openStoreListing(options: { appId: string }): Promise<void> };
};
