import {
  type DocumentOf,
  type FieldContext,
  type FieldOptions,
  type OneField,
  type OptionalIn,
  Schema,
} from "korvessa-platform/schema/schema";
import { datesOnDemand } from "korvessa-utilities/common/dates-on-demand";
import dateTime from "../date-time";

type Options = Readonly<{ optional?: boolean; timeZoneFieldName?: string; additionalConfig?: FieldOptions }>;
type DateTime = DocumentOf<typeof dateTime>;

const DATE = "YYYY-MM-DD";
const TIME = "hh:mm A";

/** In a time zone that nobody knows there is no date, which the check then refuses. */
function toInstant({ date, time }: DateTime, zone: string): Date | null {
  if (!date && !time) return null;
  const moment = datesOnDemand();
  if (!moment.tz.zone(zone)) return new Date(Number.NaN);
  const day = date || moment.tz(zone).format(DATE);
  if (!time) return moment.tz(day, DATE, zone).toDate();
  return moment.tz(`${day} ${time}`, `${DATE} ${TIME}`, zone).toDate();
}

/**
 * An instant that forms give as a date and a time of day under `_` and the field's name, read in the time
 * zone that a further field names. That field is declared after this one.
 */
export default function localizedDateTime<const Name extends string, const Given extends Options = {}>(
  fieldName: Name,
  options?: Given,
): Schema<OneField<Name, Date, OptionalIn<Given>> & OneField<`_${Name}`, DateTime, true>>;
export default function localizedDateTime(
  fieldName: string,
  { optional = false, timeZoneFieldName = "_timeZone", additionalConfig = {} }: Options = {},
): Schema<object> {
  const derive = ({ sibling }: FieldContext): Date | null | undefined => {
    const local = sibling(`_${fieldName}`).value;
    const zone = sibling(timeZoneFieldName).value;
    return dateTime.accepts(local) && typeof zone === "string" ? toInstant(local, zone) : undefined;
  };
  return new Schema({
    [fieldName]: { type: Date, optional, autoValue: derive, ...additionalConfig },
    [`_${fieldName}`]: { type: dateTime, optional: true, virtual: true },
  });
}
