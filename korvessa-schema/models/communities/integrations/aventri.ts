import { requiredCredential } from "korvessa-schema/models/communities/integrations/common";
import { IntegrationBase } from "korvessa-schema/models/data-import/common/integration-base";
import { schema } from "korvessa-platform/schema/schema";
import { flag, text } from "korvessa-schema/types/optional";

export const AventriIntegrationSchema = schema({
  accountId: String,
  accountKey: requiredCredential,
  eventId: String,
  ignoreLastImportedDate: flag,
  /** The questions of the registration that are answered with the day and the time of a person's first sign-in. */
  loginDateQuestionId: text,
  loginTimeQuestionId: text,
}).extend(IntegrationBase);
