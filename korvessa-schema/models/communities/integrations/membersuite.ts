/*
 * The access key, association and event must be given. The list of events may be missing, as may
 * an entry's id or name.
 */
import { requiredCredential } from "korvessa-schema/models/communities/integrations/common";
import { schema } from "korvessa-platform/schema/schema";
import { list, text } from "korvessa-schema/types/optional";

export const MembersuiteIntegrationSchema = schema({
  accessKeyId: String,
  secretAccessKey: requiredCredential,
  associationId: String,
  eventId: String,
  eventsList: list,
  "eventsList.$": schema({ id: text, name: text }),
});
