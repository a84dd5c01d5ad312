import { schema } from "korvessa-platform/schema/schema";
import { text } from "korvessa-schema/types/optional";

/** The customer's account at the Apple store, with the ids of a key for its programming interface. */
const appleAccountInfoSchema = schema({
  issuerId: text,
  keyId: text,
  keyValueId: text,
  developerTeamId: text,
  developerTeamName: text,
  itcTeamName: text,
});

export default appleAccountInfoSchema;
