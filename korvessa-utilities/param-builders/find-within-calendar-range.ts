/*
 * Finds records that overlap a calendar's range. The terms name the two fields that hold a
 * record's start and end, so one builder serves records with different field names; without a
 * range there is no condition.
 */
import { type DocumentOf, schema } from "korvessa-platform/schema/schema";
import { Bound, FieldPath } from "korvessa-utilities/lib/query-builder/fields";
import { always, paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

/**
 * Both dates are made required here, as the overlap cannot be told from one end.
 */
const calendarRange = schema({
  startsAtField: FieldPath,
  endsAtField: FieldPath,
  startsAtDate: { ...Bound, optional: false },
  endsAtDate: { ...Bound, optional: false },
});

export type CalendarRange = DocumentOf<typeof calendarRange>;

export const findWithinCalendarRangeSchema = schema({
  findWithinRange: { type: calendarRange, optional: true },
});

/** Records that share at least an instant with the range. */
export const findWithinCalendarRangeConverter = ({
  findWithinRange,
}: DocumentOf<typeof findWithinCalendarRangeSchema>) => {
  if (!findWithinRange) return {};
  const { startsAtField: start, endsAtField: end, startsAtDate, endsAtDate } = findWithinRange;
  // The cases are: inside the range, running into its start, running past its end, and spanning
  // it. Bounds are inclusive: for a range of 10 to 12, a record of 8 to 10 fits the second case
  // and one of 9 to 13 the last.
  return always({
    $or: [
      { $and: [{ [start]: { $gte: startsAtDate } }, { [end]: { $lte: endsAtDate } }] },
      {
        $and: [
          { [start]: { $lte: startsAtDate } },
          { [end]: { $gte: startsAtDate } },
          { [end]: { $lte: endsAtDate } },
        ],
      },
      {
        $and: [
          { [start]: { $gte: startsAtDate } },
          { [start]: { $lte: endsAtDate } },
          { [end]: { $gte: endsAtDate } },
        ],
      },
      { $and: [{ [start]: { $lte: startsAtDate } }, { [end]: { $gte: endsAtDate } }] },
    ],
  });
};

export const findWithinCalendarRangeBuilder = paramBuilder(
  findWithinCalendarRangeSchema,
  findWithinCalendarRangeConverter,
);
