/**
 * What the phone shell offers beside a browser's own functions. Each is there once the shell has started, and only on
 * a phone.
 */

type Settings = Readonly<Record<string, string | undefined>>;

type PushBuilder = Readonly<{
  handleNotificationOpened(handler: (opened: unknown) => void): unknown;
  endInit(): void;
}>;

declare global {
  /** What the app was built with. */
  var AppSettings:
    | Readonly<{
        get(
          names: readonly string[],
          success: (found: Settings) => void,
          failure: (error: unknown) => void,
        ): void;
      }>
    | undefined;
  /** How an Android phone makes room for its keyboard. */
  var SoftInputMode: Readonly<{ set(mode: string): void }> | undefined;
  var StatusBar:
    | Readonly<{ overlaysWebView(covers: boolean): void; backgroundColorByHexString(color: string): void }>
    | undefined;
  /** Links to one of our sites that the phone hands to the app. */
  var universalLinks:
    | Readonly<{ subscribe(name: null, handler: (event: Readonly<{ url: string }>) => void): void }>
    | undefined;
  /** Push notifications. */
  var OneSignal:
    | Readonly<{
        setLogLevel(levels: Readonly<{ logLevel: number; visualLevel: number }>): void;
        startInit(appId: string): PushBuilder;
        getIds(callback: (ids: Readonly<{ userId?: string }>) => void): void;
        sendTag(name: string, value: string): void;
      }>
    | undefined;
}

/** Settles when the plug-ins are there. The shell tells it again to whoever listens later. */
export const shellReady = (): Promise<void> =>
  new Promise((resolve) => document.addEventListener("deviceready", () => resolve(), { once: true }));

/** Settings of the phone app by their names. */
export const readAppSettings = (...names: readonly string[]): Promise<Settings> =>
  new Promise((resolve, reject) => {
    const plugin = globalThis.AppSettings;
    if (plugin) plugin.get(names, resolve, reject);
    else reject(new Error("The phone shell offers no settings"));
  });
