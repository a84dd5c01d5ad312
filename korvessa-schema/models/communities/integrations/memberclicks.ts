import { credential } from "korvessa-schema/models/communities/integrations/common";
import { schema } from "korvessa-platform/schema/schema";
import { list, text } from "korvessa-schema/types/optional";

export const MemberclicksIntegrationSchema = schema({
  /** Also the first part of the host name under which the organization is reached. */
  organizationId: text,
  clientId: text,
  clientSecret: credential,
  username: text,
  password: credential,
  accessToken: credential,
  tokenType: text,
  refreshToken: credential,
  expiresAt: text,
  eventsList: list,
  "eventsList.$": schema({ name: text, date: text }),
});
