import { schema } from "korvessa-platform/schema/schema";

/** Under which ids outside services know what a campaign has sent. */
const externalReferences = schema({
  pushNotificationIds: { type: Array, optional: true },
  "pushNotificationIds.$": String,
});

export default externalReferences;
