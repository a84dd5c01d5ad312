import type {} from "korvessa-utilities/lib/cordova/plugins";

/** A phone with the app, as its owner and the outside see it. */
export type Phone = Readonly<{
  /** What the push service chooses phones by. */
  tags: Record<string, string>;
  /** Of the status bar. */
  colors: string[];
  /** Somebody follows a link to one of the app's sites. */
  followLink(url: string): void;
  /** Somebody taps a push message with these data. */
  openMessage(additionalData: object): void;
  /** Somebody holds a code before the camera. Answers whether it was open. */
  showCode(text: string): boolean;
}>;

declare global {
  var phone: Phone | undefined;
}

/**
 * Stands for the phone app's shell and its plug-ins, in a browser or in an emulated page. They are there a moment after
 * the page has begun, as on a phone. A browser's page gets this function as its text: it uses nothing from outside.
 */
export function startShell(settings: Readonly<Record<string, string>>, playerId: string): Phone {
  const links: ((event: Readonly<{ url: string }>) => void)[] = [];
  const opened: ((message: unknown) => void)[] = [];
  const tags: Record<string, string> = {};
  const colors: string[] = [];
  const cameras: ((read: Readonly<{ text: string }>) => void)[] = [];
  const plugins = {
    AppSettings: {
      get: (names: readonly string[], success: (found: Record<string, string | undefined>) => void) =>
        success(Object.fromEntries(names.map((name) => [name, settings[name]]))),
    },
    OneSignal: {
      setLogLevel() {},
      startInit: () => ({
        handleNotificationOpened: (handler: (message: unknown) => void) => opened.push(handler),
        endInit() {},
      }),
      getIds: (callback: (ids: Readonly<{ userId: string }>) => void) => callback({ userId: playerId }),
      sendTag: (name: string, value: string) => void (tags[name] = value),
    },
    StatusBar: {
      overlaysWebView() {},
      backgroundColorByHexString: (color: string) => void colors.push(color),
    },
    universalLinks: {
      subscribe: (_name: null, handler: (event: Readonly<{ url: string }>) => void) =>
        void links.push(handler),
    },
  };
  const READY = "deviceready";
  const listen = document.addEventListener.bind(document);
  let isReady = false;
  // Whoever listens later is told too.
  document.addEventListener = (type: string, listener: EventListener, options?: AddEventListenerOptions) =>
    type === READY && isReady ? listener(new Event(READY)) : listen(type, listener, options);
  Object.assign(globalThis, {
    cordova: { plugins: { barcodeScanner: { scan: (read: (typeof cameras)[0]) => cameras.push(read) } } },
  });
  setTimeout(() => {
    Object.assign(globalThis, plugins);
    isReady = true;
    document.dispatchEvent(new Event(READY));
  }, 100);
  return (globalThis.phone = {
    tags,
    colors,
    // Only the newest handlers are those of the present page.
    followLink: (url) => links.at(-1)?.({ url }),
    openMessage: (additionalData) => opened.at(-1)?.({ notification: { payload: { additionalData } } }),
    showCode(text) {
      const read = cameras.shift();
      read?.({ text });
      return read !== undefined;
    },
  });
}
