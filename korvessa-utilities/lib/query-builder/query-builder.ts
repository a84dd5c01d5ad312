import type { FindOptions } from "korvessa-platform/collection/collection";
import type { Selector } from "korvessa-platform/documents/types";
import { type Fields, checkKey, isFields } from "korvessa-platform/ejson";
import { MethodError, ValidationError } from "korvessa-platform/errors";
import { randomId } from "korvessa-platform/random";
import { setting, settings } from "korvessa-platform/settings";
import type { Schema } from "korvessa-platform/schema/schema";
import { Cache, type CacheOptions } from "korvessa-utilities/common/cache";
import { isDevelopment } from "korvessa-utilities/constants/environments";
import { isPlainObject } from "korvessa-vendor/lodash";
import { toDate } from "./to-date";

/** What a caller asks with: scope, ids, flags, filters, `sortBy`, `limit`. Each builder reads only its own keys. */
export type Terms = Readonly<Fields>;

/** A part of a selector, or of the find options. Keys without a value do not count. */
export type Fragment = Readonly<Fields>;

/** Turns its keys of the terms into a fragment, or refuses the terms with `false`. */
export interface ParamBuilder<out Read = object> {
  (terms: Terms): Fragment | false;
  /** Exists only for the compiler: the terms that are read. */
  readonly terms?: Read;
}

/** Turns terms into what `find` takes, or refuses them with `false`. */
export interface QueryBuilder<out Read = object> {
  (terms: Terms): readonly [selector: Selector, options: FindOptions] | false;
  /** Exists only for the compiler: the terms that are read. */
  readonly terms?: Read;
}

/** The terms that a builder reads. */
export type TermsOf<Builder> = Builder extends { readonly terms?: infer Read } ? NonNullable<Read> : object;

type TermsOfAll<Builders> = Builders extends readonly [infer First, ...infer Rest]
  ? TermsOf<First> & TermsOfAll<Rest>
  : object;

/**
 * The usual way to make a parameter builder. Both functions get a copy of the terms: the validator may clean it
 * and says whether it will do, the converter makes the fragment of it.
 */
export function createParamBuilder<Read extends object>(
  validate: (terms: object) => terms is Read,
  convert?: (terms: Read) => Fragment | false,
): ParamBuilder<Read>;
export function createParamBuilder(
  validate?: (terms: object) => boolean,
  convert?: (terms: Terms) => Fragment | false,
): ParamBuilder;
export function createParamBuilder(
  validate: (terms: object) => boolean = () => true,
  convert: (terms: Fields) => Fragment | false = (terms) => terms,
): ParamBuilder {
  return (terms) => {
    const copy = copyFields(Object.entries(terms));
    return validate(copy) && convert(copy);
  };
}

/** A copy that others may change, in which moments are dates. */
function copyOf(value: unknown): unknown {
  if (typeof value !== "object" || value === null) return value;
  if (Array.isArray(value)) return value.map(copyOf);
  return isPlainObject(value) ? copyFields(Object.entries(value)) : toDate(value);
}

const copyFields = (entries: readonly (readonly [string, unknown])[]): Fields =>
  Object.fromEntries(entries.map(([name, value]) => [name, copyOf(value)]));

/** Drops what the schema does not know, converts and completes the rest, and says whether it is right. */
export const createSchemaValidator =
  <Read extends object>(schema: Schema<Read>) =>
  (terms: object): terms is Read => {
    const cleaned = schema.clean(terms, { removeEmptyStrings: false });
    for (const key of Object.keys(terms))
      if (!Object.hasOwn(cleaned, key)) Reflect.deleteProperty(terms, key);
    Object.assign(terms, cleaned);
    const errors = schema.errors(terms);
    if (errors.length > 0 && isDevelopment())
      throw new ValidationError(
        errors,
        `Query builder validation failed: ${JSON.stringify(errors)}. \n\n          Terms: ${JSON.stringify(terms)}\n        `,
      );
    return errors.length === 0;
  };

/** A builder that reads what the schema describes. */
export function paramBuilder<Read extends object>(
  schema: Schema<Read>,
  convert: (terms: Read) => Fragment | false,
): ParamBuilder<Read> {
  const validate = createSchemaValidator(schema);
  const build = createParamBuilder(validate, convert);
  const names = Object.keys(schema.definition).filter((name) => !name.includes("."));
  const lists = names.filter((name) => `${name}.$` in schema.definition);
  let isBlankRight: boolean | undefined;
  /** Most queries ask most of their builders for nothing. Where the schema adds nothing to that, it is asked once. */
  const acceptsBlank = (_terms: object): _terms is Read => {
    if (isBlankRight === undefined) {
      const blank = {};
      isBlankRight = validate(blank) && Object.keys(blank).length === 0;
    }
    return isBlankRight;
  };
  return (terms) => {
    // What others read, long lists perhaps, is not worth copying.
    const own: Fields = {};
    for (const name of names) if (terms[name] !== undefined) own[name] = terms[name];
    // A schema takes null for no value at all; here it is none of the lists that can be asked for.
    if (lists.some((name) => own[name] === null)) return false;
    return Object.keys(own).length === 0 && acceptsBlank(own) ? convert(own) : build(own);
  };
}

/**
 * Adds a fragment to the result: lists grow, maps merge, any other value takes the place of the earlier one.
 * So the alternatives of two `$or` become one `$or`, and the conditions of two `$and` all hold.
 */
function merge(result: Fields, fragment: Fragment): void {
  for (const [key, value] of Object.entries(fragment)) {
    if (value === undefined) continue;
    checkKey(key);
    const held = result[key];
    if (Array.isArray(held)) result[key] = [...held, ...(Array.isArray(value) ? value : [value]).map(copyOf)];
    else if (isFields(held) && isFields(value)) merge(held, value);
    else result[key] = isFields(value) || Array.isArray(value) ? copyOf(value) : value;
  }
}

/** A module that loads in a circle may hand over nothing, whatever its type says. */
function checkBuilder(builder: unknown): void {
  if (builder == null) throw new Error("Param builder passed to combineParamBuilders cannot be undefined.");
  if (typeof builder !== "function")
    throw new MethodError(
      "Param builder passed to combineParamBuilders must be a function, got:",
      JSON.stringify(builder),
    );
}

/** All builders read the same terms, and what they add is merged in their order. The first refusal refuses all. */
export const combineParamBuilders =
  <const Builders extends readonly ParamBuilder[]>(
    ...builders: Builders
  ): ParamBuilder<TermsOfAll<Builders>> =>
  (terms) => {
    const result: Fields = {};
    for (const builder of builders) {
      checkBuilder(builder);
      const fragment = builder(terms);
      if (!fragment) return false;
      merge(result, fragment);
    }
    return result;
  };

/**
 * A condition that holds whatever else is asked. A bare `$or` joins the alternatives of the other builders: right
 * for texts that are searched for, wrong for a rule.
 */
export const always = (condition: Selector): Fragment => ({ $and: [condition] });

const givenCacheOptions = setting("caches.querybuilder", settings.public);

const CACHE_OPTIONS: CacheOptions = {
  useRedis: false,
  ttl: 12 * 60 * 60 * 1000,
  rollingTtl: false,
  multiLayer: false,
  size: 5000,
  ignoreAppSettings: true,
  ...(isFields(givenCacheOptions) && givenCacheOptions),
  keyPrefix: "query-builder",
};

/**
 * A named query. Its answers are kept by the content of the terms, except for those that `shouldCache` declines:
 * a query that looks at the clock must.
 */
export function createQueryBuilder<Selecting extends ParamBuilder, Options extends ParamBuilder>(
  buildSelector: Selecting,
  buildOptions?: Options,
  caching?: { shouldCache?: (terms: Terms) => boolean },
): QueryBuilder<TermsOf<Selecting> & TermsOf<Options>>;
export function createQueryBuilder(
  buildSelector: ParamBuilder,
  buildOptions: ParamBuilder = () => ({}),
  { shouldCache = () => true }: { shouldCache?: (terms: Terms) => boolean } = {},
): QueryBuilder {
  const cache = new Cache<{ selector: Selector; options: FindOptions }>(CACHE_OPTIONS);
  // All query builders share a prefix; where processes share a store, their entries must not meet either.
  const owner = randomId();
  return (terms) => {
    const key = shouldCache(terms) ? [owner, terms] : undefined;
    let query = key && cache.get(key);
    if (!query) {
      const selector = buildSelector(terms);
      const options = selector && buildOptions(terms);
      if (!selector || !options) return false;
      query = { selector, options };
      if (key) cache.set(key, query);
    }
    // Callers add to what they get.
    return [{ ...query.selector }, { ...query.options }];
  };
}
