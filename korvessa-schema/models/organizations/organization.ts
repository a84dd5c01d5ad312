import { type DocumentOf, schema } from "korvessa-platform/schema/schema";
import { accountOwned } from "korvessa-schema/types/helpers";
import sampleData from "korvessa-schema/types/sample-data";
import timestamps from "korvessa-schema/types/timestamps";
import { hasMany } from "korvessa-schema/utils/associations";
import essentials from "./essentials";

/** How an organisation takes part: in the whole account, or in one community. */
export const membership = schema({
  /** Members find the organisation in lists. */
  isVisible: { type: Boolean, optional: true, defaultValue: true },
  /** Its id in an outside system. */
  externalId: { type: String, optional: true, min: 1, max: 50, readers: "administrators" },
});

/** An exhibitor, a sponsor or another company, once for all events of an account. */
const organizationSchema = schema(
  {
    membership: { type: membership, defaultValue: {} },
    /** The picture of a code that holds the organisation's id. */
    qrCodeUrl: { type: String, optional: true },
  },
  "everyone",
)
  .extend(hasMany("labels", { optional: true }))
  .extend(hasMany("files", { optional: true }))
  .extend(essentials())
  .extend(sampleData)
  .extend(timestamps)
  .extend(accountOwned());

export type Organization = DocumentOf<typeof organizationSchema>;

export default organizationSchema;
