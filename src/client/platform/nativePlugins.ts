import { hostGlobals } from './environment.ts';

type Call<Options = void, Result = void> = (options: Options) => Promise<Result>;

export type NativeListenerHandle = { remove: () => unknown };

/** `Events` holds the payload of each event by its name. */
type NativeEmitter<Events> = {
  addListener<Name extends keyof Events>(
    name: Name,
    listener: (payload: Events[Name]) => void,
  ): Promise<NativeListenerHandle>;
};

/** In CSS pixels. */
export type NativeSafeArea = {
  safeAreaInsets: Record<'top' | 'bottom' | 'left' | 'right', number>;
  safeAreaKeyboard: Record<'offset' | 'padding', number>;
};

export type NativeCrash = { boardId: string; elementCount?: number; zoomLevel?: number };
export type NativeSharedFile = { uri: string; mimeType: string; fileName: string };
type NativeEditCommand = { action: string; lastChangedTimestamp: number };

/** What the native phone and tablet apps may offer to the page, under the names by which they register it. */
export type NativePlugins = {
  AmplitudeNativePlugin?: {
    setUserId: Call<{ userId: string | null }>;
    /** The JSON text of `{ userProperties }`. */
    setUserProperties: Call<{ properties: string }>;
    sendEvent: Call<{ eventType: string; eventProperties?: object }>;
  };
  App?: NativeEmitter<{
    appStateChange: { isActive: boolean };
    pause: undefined;
    resume: undefined;
    appUrlOpen: { url: string };
  }>;
  ApplePencil?: NativeEmitter<{ applePencilDoubleTap: { preferredTapAction: string } }>;
  AppStore?: { openStoreListing: Call<{ appId: string }> };
  Camera?: { getPhoto: Call<{ resultType: 'base64' }, { base64String?: string; format: string }> };
  Clipboard?: { read: Call<void, { type: string; value: string }> };
  Dialog?: { alert: Call<{ title: string; message: string }> };
  EditingAction?: NativeEmitter<{ editAction: NativeEditCommand }>;
  ElementActionsPlugin?: NativeEmitter<{ createNewQuicknoteElement: { type: string } }>;
  Haptics?: { impact: Call<{ style: 'LIGHT' | 'MEDIUM' }> };
  /** Follows redirects, and answers the address at which it ended. */
  Http?: { get: Call<{ url: string }, { url: string }> };
  /** `allImages` is the JSON text of the board's image records by their ids. */
  ImagePresenter?: { presentImageCarousel: Call<{ currentImageId: string; allImages: string }> };
  IntercomPlugin?: { presentChat: Call; initialiseIntercom: Call<{ userId: string }> };
  Keyboard?: { show: Call; hide: Call; setStyle: Call<{ style: 'LIGHT' | 'DARK' }> };
  KeyboardShortcut?: NativeEmitter<{ keyboardShortcut: { shortcut: string } }>;
  LifecyclePlugin?: { webDidLoad: Call };
  NavigationPlugin?: NativeEmitter<{
    navigate: { boardId: string; source?: string };
    navigateToQuicknotes: undefined;
  }> & {
    onQuicknotesNavigation: Call;
  };
  NewRelicCapacitorPlugin?: { setUserId: Call<{ userId: string }> };
  NotificationsPlugin?: NativeEmitter<{ registerToken: { token: string } }> & {
    registerPushNotificationsOnDevice: Call;
    pushNotificationRegistrationSuccessful: Call;
    updateNotificationBadge: Call<{ badgeCount: number }>;
  };
  QVToken?: { setQvToken: Call<{ token: string }>; removeQvToken: Call };
  PDFViewer?: NativeEmitter<{ pdfViewerClosed: undefined }> & { presentPDFViewer: Call<{ pdfUrl: string }> };
  SafeArea?: NativeEmitter<{ safeAreaChanged: NativeSafeArea }> & { currentSafeArea: Call<void, NativeSafeArea> };
  ScreenOrientation?: { lock: Call<{ orientation: 'portrait' }>; unlock: Call };
  SharePlugin?: NativeEmitter<{ shareText: { text: string }; shareFile: NativeSharedFile }> & {
    listenerSetupComplete: Call;
  };
  StatusBar?: { setStyle: Call<{ style: 'LIGHT' | 'DARK' }> };
  WebCrashReportPlugin?: {
    getLatestUnreportedWebCrash: Call<void, NativeCrash | undefined>;
    recordBoardData: Call<{ boardId: string; elementCount: number; zoomLevel: number }>;
    recordZoomLevel: Call<{ zoomLevel: number }>;
  };
};

/** Nothing outside a native app, and in one that lacks the plugin. */
export const getNativePlugin = <Name extends keyof NativePlugins>(name: Name) => hostGlobals.Capacitor?.Plugins?.[name];
