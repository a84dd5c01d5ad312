import { isServer } from "korvessa-platform/environment";

/** A level that is not set reads as absent: `settings.public.packages?.logs`. */
export type SettingsObject = { readonly [name: string]: SettingsValue | undefined };
export type SettingsValue = string | number | boolean | null | readonly SettingsValue[] | SettingsObject;

export type Settings = SettingsObject & { readonly public: SettingsObject };

/**
 * The settings travel by a global because they must be there before the first module reads them:
 * on the server the entry script reads the file, in the browser the page carries the public part.
 */
declare global {
  var korvessaSettings: SettingsObject | undefined;
}

const given = globalThis.korvessaSettings ?? {};
const publicPart = given["public"];
const isObject = (value: unknown): value is SettingsObject =>
  typeof value === "object" && value !== null && !Array.isArray(value);

/** The application's settings. On the client everything but `public` is absent. */
export const settings: Settings = Object.assign(isServer ? given : {}, {
  public: isObject(publicPart) ? publicPart : {},
});

/** The setting at a dotted path, or nothing when a level is missing: `setting("public.packages.logs.env")`. */
export function setting(path: string, from: SettingsObject = settings): SettingsValue | undefined {
  let value: SettingsValue | undefined = from;
  for (const name of path.split(".")) {
    if (!isObject(value)) return undefined;
    value = value[name];
  }
  return value;
}
