import { schema } from "korvessa-platform/schema/schema";

/** Set while the counters that a document carries wait for being computed again. */
const countsInvalidatable = schema({
  needsToBeCounted: { type: Boolean, optional: true, readers: "nobody" },
});

export default countsInvalidatable;
