/*
 * Writes out when a record was created or changed, in the format asked for or else in LL. Both
 * methods share one helper, which turns a missing date into an empty string, so callers always get
 * text.
 */
import type { ClassOf } from "korvessa-collections/helpers/mix";
import { datesOnDemand } from "korvessa-utilities/common/dates-on-demand";

type Stamped = { createdAt?: Date | undefined; updatedAt?: Date | undefined };

const formatted = (date: Date | undefined, format: string): string =>
  date ? datesOnDemand()(date).format(format) : "";

/** Records that say when they were created and changed. */
const formattedTimestamps =
  () =>
  <Base extends ClassOf<Stamped>>(base: Base) =>
    class FormattedTimestamps extends base {
      createdAtWithFormat(format = "LL"): string {
        return formatted(this.createdAt, format);
      }

      updatedAtWithFormat(format = "LL"): string {
        return formatted(this.updatedAt, format);
      }
    };

export default formattedTimestamps;
