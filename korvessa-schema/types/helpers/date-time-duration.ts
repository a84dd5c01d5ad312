import {
  type AutoValueContext,
  type OneField,
  type OptionalIn,
  Schema,
} from "korvessa-platform/schema/schema";

type Options = Readonly<{
  optional?: boolean;
  startsAtField?: string;
  durationField?: string;
  /** The end follows from start and duration alone; an end that is given does not count. */
  override?: boolean;
}>;

const MINUTE = 60_000;

export const getEndsAt = (startsAt: Date, minutes: number): Date =>
  new Date(startsAt.getTime() + minutes * MINUTE);

/** The end of something whose start and length in minutes stand beside it. */
export function dateTimeDuration<const Name extends string = "endsAt", const Given extends Options = {}>(
  endsAtField?: Name,
  options?: Given,
): Schema<OneField<Name, Date, OptionalIn<Given, true>>>;
export function dateTimeDuration(
  endsAtField = "endsAt",
  { optional = true, startsAtField = "startsAt", durationField = "duration", override = false }: Options = {},
): Schema<object> {
  const derive = ({ isSet, sibling, unset }: AutoValueContext): Date | undefined => {
    if (isSet && !override) return undefined;
    const start = sibling(startsAtField).value;
    const duration = sibling(durationField).value;
    if (start instanceof Date && typeof duration === "number" && duration !== 0)
      return getEndsAt(start, duration);
    unset();
    return undefined;
  };
  return new Schema({ [endsAtField]: { type: Date, optional, autoValue: derive } });
}
