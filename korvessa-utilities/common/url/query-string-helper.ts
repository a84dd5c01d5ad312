import { memberOf } from "korvessa-utilities/common/operation";
import { pick } from "korvessa-vendor/lodash";
import { parse, stringify } from "korvessa-vendor/query-string";

/*
 * Lists, tables and maps keep their state in the address, behind "#/?", so that a view can be bookmarked.
 */

export const HASH_PREFIX_FORMAT = "#/";
const HASH_QUERY_PREFIX = `${HASH_PREFIX_FORMAT}?`;

type RoutingState = Readonly<{ locationBeforeTransitions?: Readonly<{ hash?: string }> | null }>;
type QueryValues = ReturnType<typeof parse>;

/** Reads the state from a hash, or from the router's slice of the store. With keys, only those. */
export function stringToObject(
  source: string | RoutingState | null | undefined,
  keys?: readonly string[],
): QueryValues {
  const hash = typeof source === "string" ? source : source?.locationBeforeTransitions?.hash;
  if (!hash) return {};
  const values = parse(hash.slice(HASH_QUERY_PREFIX.length), { arrayFormat: "index" });
  return keys ? pick(values, keys) : { ...values };
}

export const objectToString = (values: Readonly<Record<string, unknown>>): string =>
  stringify(values, { arrayFormat: "index" });

/** Turns a text of the address back into what was meant. */
export function normalizeValue(value: unknown, type?: string): unknown {
  if (value === "true") return true;
  if (value === "false") return false;
  return type === "array" && typeof value === "string" ? value.split(",") : value;
}

function changeHash(query: string, write: (address: string) => void): void {
  const [page = ""] = window.location.href.split("#", 1);
  const values = query.startsWith(HASH_QUERY_PREFIX) ? query.slice(HASH_QUERY_PREFIX.length) : query;
  write(`${page}${HASH_QUERY_PREFIX}${values}`);
  window.dispatchEvent(new PopStateEvent("popstate", { state: window.history.state }));
}

/**
 * Puts a query into the page's address without a new entry in its history. The entry keeps what the router has written
 * into it, such as how many pages lie behind.
 */
export const replaceHash = (query: string): void =>
  changeHash(query, (address) => window.history.replaceState(window.history.state, "", address));

/** Whether the entry was made by something that was opened on the page, which the way back closes. */
export const isStepOnPage = (): boolean => memberOf(window.history.state, "isStepOnPage") === true;

const nameOf = (parameter: string): string => parameter.split("=", 1)[0] ?? "";

const isZero = (value: unknown): boolean =>
  (typeof value === "number" || Array.isArray(value)) && Number(value) === 0;

function without(parameters: readonly string[], field: string): string[] {
  // The first place stays, empty, so that what follows keeps the "&" before it.
  const rest = parameters.flatMap((parameter, place) => {
    if (nameOf(parameter) !== field) return parameter;
    return place === 0 ? "" : [];
  });
  if (rest.length > 1 && rest.at(-1) === "") rest.pop();
  return rest;
}

function withValue(parameters: readonly string[], field: string, value: unknown): string[] {
  const parameter = `${field}=${String(value)}`;
  const isThere = parameters.some((present) => nameOf(present) === field);
  const all = isThere
    ? parameters.map((present) => (nameOf(present) === field ? parameter : present))
    : [...parameters, parameter];
  return all.length > 1 && all[0] === "" ? all.slice(1) : all;
}

function updateField(hash: string, field: string, value: unknown): string {
  if (value === undefined) return hash;
  const prefix = hash.startsWith(HASH_PREFIX_FORMAT) ? HASH_PREFIX_FORMAT : "";
  const text = hash.slice(prefix.length);
  const start = text.indexOf("?");
  const parameters = text.slice(start + 1).split("&");

  let updated: string[];
  if (value === null) updated = [...without(parameters, field), field];
  else if (isZero(value)) updated = without(parameters, field);
  else updated = withValue(parameters, field, value);
  return `${prefix}${text.slice(0, Math.max(0, start))}?${updated.join("&")}`;
}

/**
 * The hash with each value in its parameter, written as it is. Zero or an empty list removes the parameter,
 * null leaves its bare name, an absent value changes nothing.
 */
export const updateQuery = (
  hash: string | null | undefined,
  values: Readonly<Record<string, unknown>>,
): string =>
  Object.entries(values).reduce((updated, [field, value]) => updateField(updated, field, value), hash ?? "");

/** Changes parameters of the page's own address in this way. */
export const updateHash = (values: Readonly<Record<string, unknown>>): void =>
  replaceHash(updateQuery(window.location.hash || HASH_QUERY_PREFIX, values));

/** The same as a step of its own, for what looks like going somewhere: the way back undoes it. */
export const stepToHash = (values: Readonly<Record<string, unknown>>): void =>
  changeHash(updateQuery(window.location.hash || HASH_QUERY_PREFIX, values), (address) => {
    const { state } = window.history;
    const idx = Number(memberOf(state, "idx") ?? 0) + 1;
    window.history.pushState({ ...state, idx, isStepOnPage: true }, "", address);
  });

/** A location without one of its parameters. */
export function removeFieldFromLocation(location: string, field: string): string {
  const rest = location.replace(/[?&]([^?&=#]*)(?:=[^&#]*)?/g, (parameter, name) =>
    name === field ? "" : parameter,
  );
  return rest.includes("?") ? rest : rest.replace("&", "?");
}
