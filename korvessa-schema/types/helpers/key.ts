import { type FieldContext, type OneField, type OptionalIn, Schema } from "korvessa-platform/schema/schema";
import { camelCase } from "korvessa-vendor/lodash";

type Options = Readonly<{
  /** The full path of the field from whose text the key is made. */
  setFrom: string;
  /** The key is made only when this field beside it is given and true. */
  onlyIf?: string;
  /** The key is made on insert only; an update may still give one. */
  permanent?: boolean;
  optional?: boolean;
}>;

/** A stable handle by which code finds a document: "Sponsor Level" is found as "sponsorLevel". */
export default function key<const Given extends Options>(
  options: Given,
): Schema<OneField<"key", string, OptionalIn<Given>>>;
export default function key({
  setFrom,
  onlyIf,
  permanent = false,
  optional = false,
}: Options): Schema<object> {
  const derive = ({ isSet, isModifier, write, field, sibling }: FieldContext): string | undefined => {
    if (isSet || (permanent && isModifier && write !== "upsert")) return undefined;
    if (onlyIf !== undefined && sibling(onlyIf).value !== true) return undefined;
    const source = field(setFrom).value;
    return typeof source === "string" ? camelCase(source) : undefined;
  };
  return new Schema({ key: { type: String, regEx: /^\S*$/, optional, autoValue: derive } });
}
