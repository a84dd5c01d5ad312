/** Set by the bundler and by the test projects: the same modules are built once for each side. */
declare const KORVESSA_SIDE: "client" | "server";

export const isServer = KORVESSA_SIDE === "server";
export const isClient = KORVESSA_SIDE === "client";

/** True inside the phone app's web view; its shell puts `cordova` on the window before any script of ours runs. */
export const isCordova = isClient && "cordova" in globalThis;

/** An environment variable of the server process; absent in the browser. */
export const environmentVariable = (name: string): string | undefined =>
  isServer ? process.env[name] : undefined;
