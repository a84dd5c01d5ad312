import { type OneField, type OptionalIn, Schema } from "korvessa-schema/schema";
import moment from "korvessa-vendor/moment-timezone";

type Options = Readonly<{ optional?: boolean; virtual?: boolean }>;

/** The name of a time zone, such as "Europe/Berlin". With `virtual` it only helps to read other fields. */
export default function timeZone<const Name extends string = "timeZone", const Given extends Options = {}>(
  fieldName?: Name,
  options?: Given,
): Schema<OneField<Name, string, OptionalIn<Given>>>;
export default function timeZone(
  fieldName = "timeZone",
  { optional = false, virtual = false }: Options = {},
): Schema<object> {
  return new Schema({ [fieldName]: { type: String, allowedValues: moment.tz.names(), optional, virtual } });
}
