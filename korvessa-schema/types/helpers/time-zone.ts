import { type FieldContext, type OneField, type OptionalIn, Schema } from "korvessa-platform/schema/schema";
import { datesOnDemand } from "korvessa-utilities/common/dates-on-demand";

type Options = Readonly<{ optional?: boolean; virtual?: boolean }>;

const isKnown = ({ value }: FieldContext): string | undefined =>
  typeof value !== "string" || datesOnDemand().tz.zone(value)?.name === value ? undefined : "notAllowed";

/** The name of a time zone, such as "Europe/Berlin". With `virtual` it only helps to read other fields. */
export default function timeZone<const Name extends string = "timeZone", const Given extends Options = {}>(
  fieldName?: Name,
  options?: Given,
): Schema<OneField<Name, string, OptionalIn<Given>>>;
export default function timeZone(
  fieldName = "timeZone",
  { optional = false, virtual = false }: Options = {},
): Schema<object> {
  return new Schema({ [fieldName]: { type: String, custom: isKnown, optional, virtual } });
}
