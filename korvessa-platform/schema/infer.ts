import type { Integer, OneOf } from "korvessa-platform/schema/field-types";
import type { Schema } from "korvessa-platform/schema/schema";

/** The value that a type stands for. */
export type ValueOf<Type> = Type extends StringConstructor
  ? string
  : Type extends NumberConstructor | typeof Integer
    ? number
    : Type extends BooleanConstructor
      ? boolean
      : Type extends DateConstructor
        ? Date
        : Type extends Schema<infer Document>
          ? Document
          : Type extends OneOf<infer Types>
            ? ValueOf<Types[number]>
            : Type extends ObjectConstructor
              ? Record<string, unknown>
              : unknown;

type TypeOf<Field> = Field extends { readonly type: infer Type } ? Type : Field;

/** Fields with a fixed list of texts or numbers hold one of them, not any. */
type FieldValue<Definition, Name extends keyof Definition> = Definition[Name] extends {
  readonly allowedValues: readonly (infer Allowed)[];
}
  ? Allowed
  : TypeOf<Definition[Name]> extends ArrayConstructor
    ? `${Name & string}.$` extends keyof Definition
      ? FieldValue<Definition, `${Name & string}.$`>[]
      : unknown[]
    : ValueOf<TypeOf<Definition[Name]>>;

/** Fields inside others are described by their dotted names; the type of a document comes from its own fields. */
type OwnNames<Definition> = Exclude<keyof Definition & string, `${string}.${string}`>;

/** A field that is never stored may always be absent. */
type OptionalNames<Definition> = {
  [Name in OwnNames<Definition>]: Definition[Name] extends { readonly virtual: true }
    ? Name
    : OptionalIn<Definition[Name]> extends false
      ? never
      : Name;
}[OwnNames<Definition>];

type Flat<Type> = { [Name in keyof Type]: Type[Name] } & {};

/** Whether the options of a field let it be absent; `Default` says what holds when they don't mention it. */
export type OptionalIn<Options, Default = false> = Options extends { readonly optional: infer Optional }
  ? Optional
  : Default;

/** The part of a document that a factory's field makes, whose name and optionality its caller chooses. */
export type OneField<Name extends string, Value, Optional> = [Optional] extends [false]
  ? { [Key in Name]: Value }
  : { [Key in Name]?: Value | undefined };

/** The type of the documents that a definition accepts. */
export type Infer<Definition> = Flat<
  {
    [Name in Exclude<OwnNames<Definition>, OptionalNames<Definition>>]: FieldValue<Definition, Name>;
  } & { [Name in OptionalNames<Definition>]?: FieldValue<Definition, Name> | undefined }
>;

/** A document with further fields; a field that both name is what the later one says. */
export type Extended<Document, Further> = Flat<Omit<Document, keyof Further> & Further>;
