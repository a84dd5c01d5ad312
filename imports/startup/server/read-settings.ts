import { readFileSync } from "node:fs";
import { exampleHosts } from "imports/startup/server/example-event/example-hosts";
import { KNOWN_SETTINGS } from "imports/startup/server/known-settings";
import type { KnownSetting, SettingType } from "imports/startup/server/known-settings";
import { randomSecret } from "korvessa-platform/random";
import type { SettingsObject, SettingsValue } from "korvessa-platform/settings";

/** What a process can be, with the setting that tells its modules so. */
const ROLES = { app: "isApp", admin: "isAdmin", api: "isApi", supervisor: "isSupervisor" } as const;
export type Role = keyof typeof ROLES;

const isRole = (name: string): name is Role => Object.hasOwn(ROLES, name);

export type Environment = Readonly<Record<string, string | undefined>>;

const isObject = (value: SettingsValue | undefined): value is SettingsObject =>
  typeof value === "object" && value !== null && !Array.isArray(value);

const typeOf = (value: SettingsValue): SettingType | "null" => {
  if (value === null) return "null";
  if (Array.isArray(value)) return "list";
  if (typeof value === "string") return "text";
  return typeof value === "object" ? "object" : typeof value === "number" ? "number" : "boolean";
};

/** Why a known setting cannot have this value. */
function findFault({ type, choices, form }: KnownSetting, value: SettingsValue): string | undefined {
  if (typeOf(value) !== type) return `must be a ${type}`;
  // All numbers here are amounts.
  if (typeof value === "number") return value < 0 ? "cannot be less than 0" : undefined;
  const texts = [value].flat().filter((text): text is string => typeof text === "string" && text !== "");
  if (choices && texts.some((text) => !choices.includes(text))) return `must be one of ${choices.join(", ")}`;
  return form && texts.some((text) => !form.pattern.test(text)) ? form.says : undefined;
}

/** What is wrong with the settings: `refused` keeps the server from starting, `unknown` may be a slip of the pen. */
export function checkSettings(given: SettingsObject): Readonly<{ refused: string[]; unknown: string[] }> {
  const refused: string[] = [];
  const unknown: string[] = [];
  const check = (path: string, value: SettingsValue): void => {
    const known = Object.hasOwn(KNOWN_SETTINGS, path) ? KNOWN_SETTINGS[path] : undefined;
    const fault = known && findFault(known, value);
    if (fault) refused.push(`${path} ${fault}`);
    if (known) return;
    const isGroup = path === "" || Object.keys(KNOWN_SETTINGS).some((name) => name.startsWith(`${path}.`));
    if (!isGroup) unknown.push(path);
    else if (!isObject(value)) refused.push(`${path} must be an object`);
    else
      for (const [name, part] of Object.entries(value))
        if (part !== undefined) check(path ? `${path}.${name}` : name, part);
  };
  check("", given);
  if (given["databaseReplicaUrl"] && !given["databaseUrl"])
    refused.push("databaseReplicaUrl needs databaseUrl, the database that it copies");
  return { refused, unknown };
}

function readFile(path: string): SettingsObject {
  let value: SettingsValue;
  try {
    value = JSON.parse(readFileSync(path, "utf8"));
  } catch (error) {
    throw new Error(`The settings file ${path} cannot be read: ${String(error)}`, { cause: error });
  }
  if (!isObject(value)) throw new Error(`The settings file ${path} must hold one object`);
  const { refused, unknown } = checkSettings(value);
  if (refused.length > 0) throw new Error(`The settings file ${path} is refused: ${refused.join(", ")}`);
  if (unknown.length > 0) console.warn(`${path} has settings that nobody reads: ${unknown.join(", ")}`);
  return value;
}

/** Where the environment names no role, the flags of the settings do. */
export function roleOf({ ROLE }: Environment, flags: SettingsObject): Role {
  const names = Object.keys(ROLES).filter(isRole);
  const [flagged = "app", ...others] = names.filter((name) => flags[ROLES[name]] === true);
  const role = ROLE ?? flagged;
  if (!isRole(role)) throw new Error(`ROLE must be one of ${names.join(", ")}, not ${role}`);
  if (ROLE === undefined && others.length > 0)
    throw new Error(
      `The settings name several roles: ${[flagged, ...others].join(", ")}. Say with ROLE which`,
    );
  return role;
}

/** The attendee app and the admin site are visited. The other roles answer programs alone. */
export const hasPages = (role: Role): boolean => role === "app" || role === "admin";

const DEFAULT_PORT = 3000;
const HIGHEST_PORT = 65_535 - Object.keys(ROLES).length + 1;

/** The port of a role: the attendee app has the given one, the others follow in their order. */
export function portOf(role: Role, { PORT = String(DEFAULT_PORT) }: Environment): number {
  const port = Number(PORT);
  if (!Number.isInteger(port) || port < 1 || port > HIGHEST_PORT)
    throw new Error(`PORT must be a number from 1 to ${HIGHEST_PORT}, not ${PORT}`);
  return port + Object.keys(ROLES).indexOf(role);
}

/** Events find their admin site below "admin" and the app's host, so this is where it has to be. */
const adminHostBeside = (appHost: string, port: number): string =>
  appHost.replace(/^(\w+:\/\/)?/, "$1admin.").replace(/:\d+$/, `:${port}`);

export type ProcessKind = Readonly<{
  /** A process that answers no calls stores its jobs for the servers, and sends them nowhere. */
  isServing: boolean;
}>;

/** The settings file that `SETTINGS` names, over what a server on this machine has by itself. */
export function readSettings(
  environment: Environment,
  { isServing }: ProcessKind = { isServing: true },
): SettingsObject {
  const given = environment["SETTINGS"] ? readFile(environment["SETTINGS"]) : {};
  const publicPart = isObject(given["public"]) ? given["public"] : {};
  const role = roleOf(environment, isServing ? publicPart : {});
  const hostOf = (name: Role): string => `http://localhost:${portOf(name, environment)}`;
  const { appHost: givenHost } = publicPart;
  const appHost = ((typeof givenHost === "string" && givenHost) || hostOf("app")).replace(/\/$/, "");
  const shared = {
    environment: "development",
    ...(isServing && { jobsAppUrl: hostOf(role) }),
    ...publicPart,
    appHost,
    adminHost: publicPart["adminHost"] || adminHostBeside(appHost, portOf("admin", environment)),
  };
  return {
    jobsSecretKey: randomSecret(),
    ...given,
    public: {
      // Links that sign somebody in must not travel in the clear.
      ...(/^https:/i.test(appHost) && { forceSSL: true }),
      ...(shared.environment === "development" && { domainStrategy: exampleHosts(shared) }),
      ...shared,
      ...Object.fromEntries(Object.entries(ROLES).map(([name, flag]) => [flag, name === role])),
    },
  };
}
