/*
 * Fires made-up Cordova events at the phone handlers and checks the effect on detection,
 * connection, page height and status bar. The `cordova` global and the Android user agent are
 * stubbed in `vi.hoisted`, which runs before the imports are evaluated.
 */
import { lastPause, setCordovaHandlers } from "imports/startup/client/cordova-handlers";
import { setThemeColor } from "imports/ui/actions/cordova/set-theme-color";
import { defaultConnection } from "korvessa-platform/client/default";
import { initializeOfflineDetection } from "korvessa-utilities/lib/offline/offline-detection";
import { expect, test, vi } from "vitest";

vi.hoisted(() => {
  vi.stubGlobal("cordova", {});
  vi.spyOn(navigator, "userAgent", "get").mockReturnValue(
    "Mozilla/5.0 (Linux; Android 14; Pixel 8) AppleWebKit/537.36 Chrome/120.0 Mobile Safari/537.36",
  );
});

/**
 * The handlers listen for keyboard events on the window and for the others on the document. The
 * values are copied onto the event because one without a numeric `keyboardHeight` is ignored.
 */
const tell = (name: string, values = {}): boolean => {
  const event = Object.assign(new Event(name), values);
  return name.startsWith("keyboard") ? window.dispatchEvent(event) : document.dispatchEvent(event);
};

test("after several pauses the newest detection stops, and the keyboard moves the page once", () => {
  const reconnect = vi.spyOn(defaultConnection(), "reconnect").mockReturnValue();
  const first = initializeOfflineDetection();
  setCordovaHandlers(first);
  // Each resume replaces the handlers and their detection, so three rounds give three reconnects.
  // `first` is stopped by the first pause already.
  for (let round = 0; round < 3; round++) {
    tell("pause");
    tell("resume");
  }
  expect(first.stopped).toBe(true);
  expect(reconnect).toHaveBeenCalledTimes(3);
  expect(lastPause.get()).toBeInstanceOf(Date);

  // jsdom lays nothing out, so the height is given: 600 + 250 makes the 850px below.
  vi.spyOn(document.body, "clientHeight", "get").mockReturnValue(600);
  tell("keyboardWillShow", { keyboardHeight: 250 });
  expect(document.body.style.height).toBe("850px");
  tell("keyboardWillHide");
  expect(document.body.style.height).toBe("");
  defaultConnection().disconnect();
});

test("the status bar takes the colour that the community's manifest names", async () => {
  const StatusBar = { overlaysWebView: vi.fn(), backgroundColorByHexString: vi.fn() };
  vi.stubGlobal("StatusBar", StatusBar);
  vi.stubGlobal("fetch", async (address: string) => Response.json({ theme_color: "#0b5a6b", address }));
  await setThemeColor("https://event.example.com");
  expect(StatusBar.overlaysWebView).toHaveBeenCalledWith(false);
  expect(StatusBar.backgroundColorByHexString).toHaveBeenCalledWith("#0b5a6b");
});
