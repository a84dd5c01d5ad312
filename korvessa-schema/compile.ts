import type { FieldError } from "korvessa-platform/errors";
import { type FieldType, OneOf } from "korvessa-schema/field-types";
import type {
  CheckOptions,
  CleanOptions,
  Definition,
  Field,
  FieldContext,
  FieldOptions,
  Rule,
  WriteKind,
} from "korvessa-schema/schema";
import {
  type AutoValueContext,
  type AutoValueFunction,
  type SchemaDefinition,
  SimpleSchema,
  type ValidatorFunction,
} from "korvessa-vendor/simpl-schema";

type LibraryField = SchemaDefinition[string];

/** What both kinds of the library's functions find in `this`. */
type LibraryContext = Pick<
  AutoValueContext,
  "value" | "isSet" | "operator" | "key" | "isModifier" | "field" | "siblingField" | "parentField"
> & { readonly write?: unknown };

const WRITE_KINDS: readonly unknown[] = ["insert", "update", "upsert"] satisfies WriteKind[];
const isWriteKind = (kind: unknown): kind is WriteKind => WRITE_KINDS.includes(kind);

const toContext = (context: LibraryContext): FieldContext => ({
  value: context.value,
  isSet: context.isSet,
  operator: context.operator,
  key: context.key,
  isModifier: context.isModifier,
  write: isWriteKind(context.write) ? context.write : undefined,
  field: (path) => context.field(path),
  sibling: (name) => context.siblingField(name),
  parent: () => context.parentField(),
});

/**
 * In an update the library takes an automatic value whose first key begins with "$" for an operator. A value
 * that holds such a key is data all the same, so it is handed over under the operator that it stands under.
 */
function asData(value: unknown, { isModifier, operator }: LibraryContext): unknown {
  const looksLikeOperator =
    typeof value === "object" && value !== null && Object.keys(value).some((key) => key.startsWith("$"));
  return isModifier && looksLikeOperator ? { [operator ?? "$set"]: value } : value;
}

/** A type as the library takes it within a choice or as the only one. */
type LibraryType = Extract<Parameters<typeof SimpleSchema.oneOf>[number], { type: unknown }>["type"];

const toLibraryType = (type: Exclude<FieldType, OneOf<readonly FieldType[]>>): LibraryType =>
  typeof type === "object" ? type.compiled.library : type;

const typesOf = (type: FieldType): Exclude<FieldType, OneOf<readonly FieldType[]>>[] =>
  type instanceof OneOf ? type.types.flatMap(typesOf) : [type];

const isMissing = ({ value, operator }: FieldContext): boolean => value == null || operator === "$unset";

/** All rules of a field as the one function that the library has room for. The first error counts. */
function toCustom({ optional, custom = [] }: FieldOptions): ValidatorFunction | undefined {
  const rules: readonly Rule[] = typeof custom === "function" ? [custom] : custom;
  if (rules.length === 0 && typeof optional !== "function") return undefined;
  return function check() {
    const context = toContext(this);
    if (typeof optional === "function" && isMissing(context) && !optional(context)) return "required";
    if (context.operator === "$unset") return undefined;
    for (const rule of rules) {
      const error = rule(context);
      if (error !== undefined) return error;
    }
    return undefined;
  };
}

function toAutoValue({ autoValue }: FieldOptions): AutoValueFunction | undefined {
  if (!autoValue) return undefined;
  return function compute() {
    return asData(autoValue({ ...toContext(this), unset: () => this.unset() }), this);
  };
}

function toLibrary(field: Field): LibraryField {
  if (typeof field !== "object" || !("type" in field)) return toLibrary({ type: field });
  const { type, optional, custom: _custom, one: _one, many: _many, readers: _readers, ...ours } = field;
  const {
    virtual: _virtual,
    readOnly: _readOnly,
    exclusiveWith: _not,
    mustComeAfter: _after,
    ...rest
  } = ours;
  const { autoValue: _autoValue, allowedValues, regEx, ...same } = rest;
  const shared = {
    ...same,
    ...(optional !== undefined && { optional: typeof optional === "function" ? true : optional }),
    ...(allowedValues && { allowedValues: [...allowedValues] }),
    ...(regEx && { regEx: regEx instanceof RegExp ? regEx : [...regEx] }),
    ...defined("autoValue", toAutoValue(field)),
  };
  const custom = defined("custom", toCustom(field));
  const types = typesOf(type).map(toLibraryType);
  const [only] = types;
  if (types.length === 1 && only) return { ...shared, ...custom, type: only };
  // Of several types each one carries its own rules.
  const inside = { ...custom, ...defined("blackbox", field.blackbox) };
  return { ...shared, type: SimpleSchema.oneOf(...types.map((each) => ({ ...inside, type: each }))) };
}

const defined = <Name extends string, Value>(name: Name, value: Value | undefined) =>
  value === undefined ? {} : { [name]: value };

/** A definition in the form in which the validation library works with it. */
export class Compiled {
  readonly library: SimpleSchema;

  constructor(definition: Definition) {
    const fields = Object.entries(definition).map(([name, field]) => [name, toLibrary(field)]);
    this.library = new SimpleSchema(Object.fromEntries(fields));
  }

  clean(value: object, { write, ...options }: CleanOptions): Record<string, unknown> {
    return this.library.clean({ ...value }, { ...options, extendAutoValueContext: { write } });
  }

  errors(value: object, { modifier = false, upsert = false, keys }: CheckOptions): readonly FieldError[] {
    const context = this.library.newContext();
    context.validate({ ...value }, { modifier, upsert, ...(keys && { keys: [...keys] }) });
    return context.validationErrors();
  }
}
