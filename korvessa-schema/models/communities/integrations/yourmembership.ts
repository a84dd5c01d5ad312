import { credential } from "korvessa-schema/models/communities/integrations/common";
import { IntegrationBase } from "korvessa-schema/models/data-import/common/integration-base";
import { schema } from "korvessa-platform/schema/schema";
import { text } from "korvessa-schema/types/optional";
import { sameFields } from "korvessa-schema/utils/same-fields";
import { yourMembershipFields } from "korvessa-utilities/constants/your-membership-fields";

/** For a field of the outside profile, the field or custom attribute of a person that is sent in it. */
export const yourMembershipSyncMap = schema(sameFields(yourMembershipFields, text));

export const YourmembershipIntegrationSchema = schema({
  apiKey: credential,
  saPasscode: credential,
  sessionId: credential,
  eventId: text,
  yourMembershipSyncMap: { type: yourMembershipSyncMap, optional: true },
}).extend(IntegrationBase);
