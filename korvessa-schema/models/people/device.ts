import { type DocumentOf, schema } from "korvessa-platform/schema/schema";
import { communityOwned } from "korvessa-schema/types/helpers";
import { text } from "korvessa-schema/types/optional";

/** A phone that receives push notifications, as the push service describes it. */
const deviceSchema = schema(
  {
    playerId: String,
    deviceOS: text,
    deviceType: text,
    deviceModel: text,
    language: text,
    sessionCount: text,
  },
  "owner",
).extend(communityOwned());

export type Device = DocumentOf<typeof deviceSchema>;

export default deviceSchema;
