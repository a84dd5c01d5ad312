/*
 * Holds two optional settings for push messages; only the key also takes the options of
 * `secret()`.
 */
import { schema } from "korvessa-platform/schema/schema";
import { secret } from "korvessa-schema/utils/secret";

/** The app at the push service. */
const pushNotificationsSchema = schema({
  appId: { type: String, optional: true },
  apiKey: { type: String, optional: true, ...secret() },
});

export default pushNotificationsSchema;
