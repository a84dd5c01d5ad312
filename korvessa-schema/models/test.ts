import { schema } from "korvessa-platform/schema/schema";
import { table, valuesOf } from "korvessa-utilities/constants/table";

export const TEST_TYPES = table({ METHOD: "test-method" });
export const TEST_STATUS_TYPES = table({ NEW: "new", RUNNING: "running", DONE: "done" });

/** A run of automated tests against a running system; the browser that it drives follows it. */
const testSchema = schema(
  {
    name: String,
    type: { type: String, allowedValues: valuesOf(TEST_TYPES) },
    status: {
      type: String,
      allowedValues: valuesOf(TEST_STATUS_TYPES),
      defaultValue: TEST_STATUS_TYPES.NEW,
    },
  },
  "everyone",
);

export default testSchema;
