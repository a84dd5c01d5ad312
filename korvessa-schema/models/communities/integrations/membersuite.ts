import { list, requiredCredential, text } from "korvessa-schema/models/communities/integrations/common";
import { schema } from "korvessa-schema/schema";

export const MembersuiteIntegrationSchema = schema({
  accessKeyId: String,
  secretAccessKey: requiredCredential,
  associationId: String,
  eventId: String,
  eventsList: list,
  "eventsList.$": schema({ id: text, name: text }),
});
