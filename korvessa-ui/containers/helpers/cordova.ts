import { _console } from "korvessa-utilities/common/console";
import { isCordova } from "korvessa-utilities/lib/cordova/cordova";

type Switch = (success: (() => void) | null, failure: (error: unknown) => void) => unknown;

declare global {
  /** The phone shell's way to mark what it shows as secret: then nobody can take a picture of the screen. */
  var PrivacyScreen: Readonly<{ enable: Switch; disable: Switch }> | undefined;
}

const ask = (name: "enable" | "disable"): unknown => {
  if (!isCordova() || !globalThis.PrivacyScreen) return null;
  return globalThis.PrivacyScreen[name](null, (error) =>
    _console.error(`The privacy screen cannot be switched (${name}):`, error),
  );
};

/** From now on nobody can take pictures of what the phone app shows. Elsewhere nothing happens. */
export const blockScreenshots = (): unknown => ask("enable");

export const unblockScreenshots = (): unknown => ask("disable");
