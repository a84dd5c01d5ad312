import { credential } from "korvessa-schema/models/communities/integrations/common";
import { schema } from "korvessa-platform/schema/schema";
import { text } from "korvessa-schema/types/optional";

const xmlFeedSettingsSchema = schema({
  url: String,
  userName: text,
  password: credential,
  /** One more header of the request, which usually carries a key. */
  headerName: text,
  headerValue: credential,
  /** Transforms what was fetched. */
  xslt: text,
});

export default xmlFeedSettingsSchema;
