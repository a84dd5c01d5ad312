import { schema } from "korvessa-platform/schema/schema";
import moment from "korvessa-utilities/common/dates";
import { always, paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

/** Records that nobody has booked for the time, or that several may book at once. Grace periods are in minutes. */
export const findByIsNotBooked = ({ startGracePeriod = 0, endGracePeriod = 0 } = {}) =>
  paramBuilder(
    schema({ startsAt: { type: Date, optional: true }, endsAt: { type: Date, optional: true } }),
    ({ startsAt, endsAt }) => {
      if (!startsAt || !endsAt) return {};
      const start = moment(startsAt).subtract(startGracePeriod, "minutes").toDate();
      const end = moment(endsAt).add(endGracePeriod, "minutes").toDate();
      const isBookedThen = {
        $or: [
          { startsAt: { $gte: start, $lte: end } },
          { startsAt: { $lte: start }, _endsAt: { $gte: start } },
        ],
      };
      return always({
        $or: [{ isDoubleBookable: true }, { bookedPeriods: { $not: { $elemMatch: isBookedThen } } }],
      });
    },
  );
