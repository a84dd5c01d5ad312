import { isFields } from "korvessa-platform/ejson";
import { type FieldError, ValidationError } from "korvessa-platform/errors";
import { Compiled } from "korvessa-platform/schema/compile";
import { type FieldType, OneOf } from "korvessa-platform/schema/field-types";
import type { Extended, Infer } from "korvessa-platform/schema/infer";
import { RegEx } from "korvessa-vendor/simpl-schema/patterns";

export { Any, type FieldType, Integer, oneOf } from "korvessa-platform/schema/field-types";
export type { OneField, OptionalIn } from "korvessa-platform/schema/infer";

/** The id of a document: `personId: Id`, or `personId: { ...Id, optional: true }`. */
export const Id = { type: String, regEx: RegEx.Id } as const;

/** What a write says about a field. One that the write unsets is set, to nothing. */
export type Given = Readonly<{ value: unknown; isSet: boolean; operator: string | null }>;

/** The kind of write; absent when a form or an argument is cleaned and nothing is stored. */
export type WriteKind = "insert" | "update" | "upsert";

/** What an automatic value or a rule can see of the write around its field. */
export type FieldContext = Given &
  Readonly<{
    key: string;
    write: WriteKind | undefined;
    isModifier: boolean;
    /** Any field by its full path. */
    field(path: string): Given;
    /** A field of the same parent. */
    sibling(name: string): Given;
    parent(): Given;
  }>;

export type AutoValueContext = FieldContext &
  Readonly<{
    /** Takes the field out of the write. */
    unset(): void;
  }>;

/** Answers the type of the error, or nothing when the value is right. */
export type Rule = (context: FieldContext) => string | undefined;

/** Who may read a document or a field; each includes those before it. */
export const READERS = ["nobody", "administrators", "owner", "members", "everyone"] as const;
export type Readers = (typeof READERS)[number];

/** A reference whose record may be given whole in a write; `inverse` is the reference that points back. */
export type Association = Readonly<{ name: string; idField: string; inverse?: string | undefined }>;

export type FieldOptions = Readonly<{
  optional?: boolean | ((context: FieldContext) => boolean);
  /** Set on insert when the field is absent, and inside a parent object that an update sets whole. */
  defaultValue?: unknown;
  /** Answers the field's new value, or nothing to leave it as it is. */
  autoValue?: (context: AutoValueContext) => unknown;
  /** The automatic value is made of the given one alone, so a write that does not name the field has none. */
  changesGivenOnly?: boolean;
  custom?: Rule | readonly Rule[];
  allowedValues?: readonly unknown[];
  regEx?: RegExp | readonly RegExp[];
  min?: number | Date;
  max?: number | Date;
  minCount?: number;
  maxCount?: number;
  /** The inside of the object is neither cleaned nor checked. */
  blackbox?: boolean;
  trim?: boolean;
  label?: string;
  /** The names of fields beside this one that may not have a value when this one has. */
  exclusiveWith?: readonly string[];
  /** The name of a date beside this one that may not be later. */
  mustComeAfter?: string;
  /** An update leaves the field as the document was created with it. */
  readOnly?: boolean;
  /** Accepted, seen by hooks and automatic values, taken out before the document is stored. */
  virtual?: boolean;
  one?: Association;
  many?: Association;
  /** Who may read this field, when that differs from the rest of the document. */
  readers?: Readers;
}>;

export type Field = FieldType | (FieldOptions & Readonly<{ type: FieldType }>);
export type Definition = Readonly<Record<string, Field>>;

export type CleanOptions = Readonly<{
  write?: WriteKind | undefined;
  isModifier?: boolean;
  isUpsert?: boolean;
  /** Removes fields that the schema does not know. */
  filter?: boolean;
  autoConvert?: boolean;
  trimStrings?: boolean;
  removeEmptyStrings?: boolean;
  getAutoValues?: boolean;
}>;

export type CheckOptions = Readonly<{
  modifier?: boolean;
  upsert?: boolean;
  /** Only errors of these fields, and of those inside them, count. */
  keys?: readonly string[];
  /** Set when the value was cleaned to be stored, so that fields which are never stored are gone. */
  write?: WriteKind | undefined;
}>;

const isOptions = (field: Field | FieldOptions): field is FieldOptions =>
  typeof field === "object" && !(field instanceof Schema) && !(field instanceof OneOf);

const options = (field: Field | FieldOptions): FieldOptions & { type?: FieldType } =>
  isOptions(field) ? field : { type: field };

/**
 * The fields of one kind of document, form or argument: how they are cleaned, what they may hold, who may
 * read them. Schemas are values: `extend`, `pick` and `omit` give new ones. The type of the documents follows
 * from the definition: `type Meeting = DocumentOf<typeof meetingSchema>`.
 */
export class Schema<out Document extends object> {
  /** Exists only for the compiler. */
  declare readonly document: Document;
  #compiled?: Compiled;

  constructor(
    readonly definition: Definition,
    readonly readers?: Readers,
  ) {}

  /**
   * The same schema with the fields of another one. A field that is there already keeps its place and the options
   * that the other schema does not name; it may be absent only if the other schema says so.
   */
  extend<Further extends object>(further: Schema<Further>): Schema<Extended<Document, Further>> {
    const merged: Record<string, Field> = { ...this.definition };
    for (const [name, field] of Object.entries(further.definition)) {
      const present = merged[name];
      merged[name] =
        present === undefined ? field : { ...typed(name, present), optional: false, ...options(field) };
    }
    return new Schema(merged, this.readers ?? further.readers);
  }

  /** Only the named fields, with all that is inside them. */
  pick<Name extends keyof Document & string>(...names: readonly Name[]): Schema<Pick<Document, Name>> {
    return this.#only((root) => names.some((name) => name === root));
  }

  omit<Name extends keyof Document & string>(...names: readonly Name[]): Schema<Omit<Document, Name>> {
    return this.#only((root) => !names.some((name) => name === root));
  }

  #only<Kept extends object>(keeps: (root: string | undefined) => boolean): Schema<Kept> {
    const fields = Object.entries(this.definition).filter(([name]) => keeps(name.split(".")[0]));
    return new Schema(Object.fromEntries(fields), this.readers);
  }

  /** The same schema for documents that these may read. */
  readableBy(readers: Readers): Schema<Document> {
    return new Schema(this.definition, readers);
  }

  get compiled(): Compiled {
    return (this.#compiled ??= new Compiled(this.definition));
  }

  /** A cleaned copy: unknown fields gone, types converted, texts trimmed, default and automatic values set. */
  clean(value: object, cleaning: CleanOptions = {}): Record<string, unknown> {
    return this.compiled.clean(value, cleaning);
  }

  /** What is wrong with a value, a field each; nothing when it is right. */
  errors(value: object, checking: CheckOptions = {}): readonly FieldError[] {
    return this.compiled.errors(value, checking);
  }

  accepts(value: unknown): value is Document {
    return isFields(value) && this.errors(value).length === 0;
  }

  /** Throws a `ValidationError` that names what is wrong. */
  validate(value: object, checking: CheckOptions = {}): void {
    const errors = this.errors(value, checking);
    if (errors.length > 0) throw new ValidationError(errors);
  }

  /** Cleans a value and gives it back as what the schema describes, or throws a `ValidationError`. */
  parse(value: object, cleaning: CleanOptions = {}): Document {
    const cleaned = this.clean(value, cleaning);
    if (this.accepts(cleaned)) return cleaned;
    throw new ValidationError(this.errors(cleaned));
  }
}

type Changed<Document, Given> = Extended<
  Document,
  {
    [
      Name in keyof Given & keyof Document as Given[Name] extends { readonly optional: false } ? Name : never
    ]-?: Exclude<Document[Name], undefined>;
  } & {
    [
      Name in keyof Given & keyof Document as Given[Name] extends { readonly optional: infer Optional }
        ? Optional extends false
          ? never
          : Name
        : never
    ]?: Document[Name];
  }
>;

/** The same schema with other options for some fields: `change(person, { email: { optional: false } })`. */
export function change<
  Document extends object,
  const Given extends Partial<Record<keyof Document & string, FieldOptions>>,
>(from: Schema<Document>, changes: Given): Schema<Changed<Document, Given>> {
  const merged: Record<string, Field> = { ...from.definition };
  for (const [name, options] of Object.entries<FieldOptions | undefined>(changes)) {
    const present = merged[name];
    if (present === undefined) throw new Error(`The schema has no field "${name}" to change`);
    merged[name] = { ...typed(name, present), ...options };
  }
  return new Schema(merged, from.readers);
}

function typed(name: string, field: Field): FieldOptions & { type: FieldType } {
  const { type, ...rest } = options(field);
  if (type === undefined) throw new Error(`The field "${name}" has no type`);
  return { ...rest, type };
}

export type DocumentOf<Described extends Schema<object>> = Described["document"];

/** Describes documents: `schema({ name: String, age: { type: Integer, optional: true } })`. */
export const schema = <const Given extends Definition>(
  definition: Given,
  readers?: Readers,
): Schema<Infer<Given>> => new Schema(definition, readers);
