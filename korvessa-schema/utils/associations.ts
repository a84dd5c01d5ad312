import { isFields } from "korvessa-platform/ejson";
import {
  type Association,
  type FieldContext,
  type FieldOptions,
  type FieldType,
  Id,
  type OneField,
  type OptionalIn,
  Schema,
} from "korvessa-platform/schema/schema";

type Options = FieldOptions &
  Readonly<{
    idField?: string;
    /** The association of the other record that points back; it is filled with the record. */
    inverse?: string;
    /** What the stored ids are, when they are not ids of documents. */
    type?: FieldType;
  }>;
type IdFieldOf<Given, Default extends string> = Given extends { readonly idField: infer Name extends string }
  ? Name
  : Default;
/** The records themselves travel with a write only: what is read back holds their ids. */
type Referring<IdField extends string, Ids, Given, Name extends string> = OneField<
  IdField,
  Ids,
  OptionalIn<Given>
> & { [Embedded in Name]?: object | undefined };

export const idOf = (record: unknown): string | undefined =>
  isFields(record) && typeof record["_id"] === "string" ? record["_id"] : undefined;

export type Link = Association & Readonly<{ isMany: boolean }>;

/** The associations that a schema declares, in its order. */
export const linksOf = ({ definition }: Schema<object>): readonly Link[] =>
  Object.values(definition).flatMap((field) => {
    if (typeof field !== "object" || !("type" in field)) return [];
    const { one, many } = field;
    return [one ? { ...one, isMany: false } : [], many ? { ...many, isMany: true } : []].flat();
  });

/**
 * A reference to one record of another collection: `hasOne("labelSet")` stores `labelSetId`. A write may
 * carry the record whole as `labelSet`; it is then written to its own collection.
 */
export function hasOne<const Name extends string, const Given extends Options = {}>(
  name: Name,
  options?: Given,
): Schema<Referring<IdFieldOf<Given, `${Name}Id`>, string, Given, Name>>;
export function hasOne(
  name: string,
  { idField = `${name}Id`, inverse, type = Id.type, regEx = Id.regEx, ...options }: Options = {},
): Schema<object> {
  const idOfEmbedded = ({ field }: FieldContext): unknown => idOf(field(name).value);
  return new Schema({
    [idField]: { type, regEx, autoValue: idOfEmbedded, ...options },
    [name]: {
      type: Object,
      blackbox: true,
      virtual: true,
      one: { name, idField, inverse },
      ...options,
      optional: true,
    },
  });
}

/** References to records of another collection: `hasMany("labels")` stores `labelsIds`, in their order. */
export function hasMany<const Name extends string, const Given extends Options = {}>(
  name: Name,
  options?: Given,
): Schema<Referring<IdFieldOf<Given, `${Name}Ids`>, string[], Given, Name>>;
export function hasMany(
  name: string,
  { idField = `${name}Ids`, inverse, type = Id.type, regEx = Id.regEx, ...options }: Options = {},
): Schema<object> {
  const idsOfEmbedded = ({ field }: FieldContext): unknown => {
    const records = field(name).value;
    const ids = Array.isArray(records) ? records.map(idOf) : [undefined];
    return ids.includes(undefined) ? undefined : ids;
  };
  return new Schema({
    [idField]: { type: Array, autoValue: idsOfEmbedded, ...options },
    [`${idField}.$`]: { type, regEx },
    [name]: { type: Array, virtual: true, many: { name, idField, inverse }, ...options, optional: true },
    [`${name}.$`]: { type: Object, blackbox: true },
  });
}
