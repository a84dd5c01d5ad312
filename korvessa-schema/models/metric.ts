import { type DocumentOf, schema } from "korvessa-platform/schema/schema";
import { communityOwned } from "korvessa-schema/types/helpers";
import { text } from "korvessa-schema/types/optional";
import removable from "korvessa-schema/types/removable";
import timestamps from "korvessa-schema/types/timestamps";

const value = { type: Number, optional: true } as const;

/** The figure of one thing, such as the downloads of a file. */
const item = schema({ value, key: text, info: { type: Object, blackbox: true, optional: true } });

const items = { filteredData: { type: Array, optional: true }, "filteredData.$": item } as const;

/** A figure of a community: over all, item by item, and the same for each scope. */
export const MetricSchema = schema(
  {
    type: String,
    value: Number,
    ...items,
    scopedData: { type: Array, optional: true },
    "scopedData.$": schema({ value, scope: text, ...items }),
  },
  "administrators",
)
  .extend(communityOwned())
  .extend(timestamps)
  .extend(removable);

export type Metric = DocumentOf<typeof MetricSchema>;
