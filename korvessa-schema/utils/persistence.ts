import type { Definition, FieldContext, FieldType } from "korvessa-platform/schema/schema";
import { Integer, schema, Schema } from "korvessa-platform/schema/schema";
import {
  ATTRIBUTE_TYPE_BOOLEAN,
  ATTRIBUTE_TYPE_DATE,
  ATTRIBUTE_TYPE_INTEGER,
  ATTRIBUTE_TYPE_LINKS,
  ATTRIBUTE_TYPE_NUMBER,
  ATTRIBUTE_TYPE_PHONE_NUMBER,
  ATTRIBUTE_TYPE_RATING,
  ATTRIBUTE_TYPE_RICH_TEXT,
  ATTRIBUTE_TYPE_STRING,
} from "korvessa-utilities/constants/attribute-types";
import { RegEx } from "korvessa-vendor/simpl-schema/patterns";

/** What a community's own attribute says about the field under which records keep its value. */
export type AttributeDescription = Readonly<{
  name?: string | undefined;
  type?: string | undefined;
  optional?: boolean | undefined;
  defaultValue?: unknown;
}>;

const TYPES: ReadonlyMap<string | undefined, FieldType> = new Map<string, FieldType>([
  [ATTRIBUTE_TYPE_DATE, Date],
  [ATTRIBUTE_TYPE_STRING, String],
  [ATTRIBUTE_TYPE_PHONE_NUMBER, String],
  [ATTRIBUTE_TYPE_RICH_TEXT, String],
  [ATTRIBUTE_TYPE_INTEGER, Integer],
  [ATTRIBUTE_TYPE_NUMBER, Number],
  [ATTRIBUTE_TYPE_RATING, Number],
  [ATTRIBUTE_TYPE_BOOLEAN, Boolean],
  [ATTRIBUTE_TYPE_LINKS, Array],
]);

const hasScheme = (address: string): boolean => /^https?:\/\//i.test(address);

/** People write addresses without their scheme. */
export const withScheme = ({ value }: FieldContext): string | undefined =>
  typeof value === "string" && !hasScheme(value) ? `http://${value}` : undefined;

/** Whether a text can be kept as a link. */
export const isLink = (text: string): boolean => RegEx.Url.test(hasScheme(text) ? text : `http://${text}`);

/** The schema of an attribute's field; nothing for types whose values are kept elsewhere, such as labels. */
export function createSchemaOptions({
  name,
  type: attributeType,
  optional,
  defaultValue,
}: AttributeDescription): Schema<object> | null {
  const type = TYPES.get(attributeType);
  if (type === undefined || !name) return null;
  const field = {
    type,
    ...(optional !== undefined && { optional }),
    ...(defaultValue !== undefined && { defaultValue }),
  };
  if (type !== Array) return new Schema({ [name]: field });
  const link = { type: String, regEx: RegEx.Url, optional: optional === true, autoValue: withScheme };
  return new Schema({ [name]: field, [`${name}.$`]: link } satisfies Definition);
}

/** One schema of all fields that a community's attributes describe. */
export const fromJSON = (descriptions: readonly AttributeDescription[]): Schema<object> =>
  descriptions.reduce<Schema<object>>((described, description) => {
    const field = createSchemaOptions(description);
    return field ? described.extend(field) : described;
  }, schema({}));
