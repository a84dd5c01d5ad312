import { randomId } from "korvessa-platform/random";
import { type FieldContext, type OneField, Schema } from "korvessa-platform/schema/schema";
import { camelCase } from "korvessa-vendor/lodash";

const LONGEST = 25;

const shortened = (text: string): string => text.toLowerCase().slice(0, LONGEST);

/** A text as a part of an address. Blanks become dashes; letters outside a to z are lost. */
export const sluggify = (text = ""): string =>
  shortened(text)
    .replace(/-+/g, " ")
    .replace(/\s+/g, "-")
    .replace(/^-|-$/g, "")
    .replace(/[^a-z0-9-]/g, "");

/** A text as a label of a host name. Blanks disappear. */
export const subdomainify = (text = ""): string =>
  shortened(text)
    .replace(/[^a-z0-9-]/g, "")
    .replace(/^-+/, "")
    .replace(/-+/g, "-");

export type IsUnique = (candidate: string) => boolean;

/** Puts random characters at the end until nobody has the text; it never grows past 25 characters. */
function uniquify(text: string, isUnique: IsUnique): string {
  let candidate = text;
  for (let length = 1; !isUnique(candidate);) {
    candidate = candidate.slice(0, LONGEST - length) + randomId(length).toLowerCase();
    if (candidate.length >= LONGEST) length += 1;
  }
  return candidate;
}

export const sluggifyUnique = (text: string | undefined, isUnique: IsUnique): string =>
  uniquify(sluggify(text), isUnique);

export const camelCaseUnique = (text: string | undefined, isUnique: IsUnique): string =>
  uniquify(camelCase(text), isUnique);

const isHostLabel = (value: unknown): boolean =>
  typeof value !== "string" || /^[a-z0-9][a-z0-9-]*[a-z0-9]$/i.test(value);

/** The first part of a host name, made of the text given for it or of the field beside it. */
export default function domainSlug<const Name extends string>(
  fieldName: Name,
  sourceField: string,
  uniquifySlug: (slug: string) => string = (slug) => slug,
): Schema<OneField<Name, string, false>> {
  const derive = ({ value, sibling }: FieldContext): string | undefined => {
    const source = value ?? sibling(sourceField).value;
    return typeof source === "string" ? uniquifySlug(sluggify(source)) : undefined;
  };
  return new Schema({
    [fieldName]: {
      type: String,
      max: LONGEST,
      autoValue: derive,
      custom: ({ value }) => (isHostLabel(value) ? undefined : "invalidSubdomain"),
    },
  });
}
