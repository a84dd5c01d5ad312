import { credential, Event } from "korvessa-schema/models/communities/integrations/common";
import { IntegrationBase } from "korvessa-schema/models/data-import/common/integration-base";
import { schema } from "korvessa-platform/schema/schema";
import { flag, list, text } from "korvessa-schema/types/optional";

const sentFrom = <const Name extends string>(defaultValue: Name) => ({ ...text, defaultValue }) as const;

/** One customer's fields, each with the field of a person's profile from which it is filled. */
export const orbelintSyncMap = schema({
  orbelintChapters: text,
  /** The profile's field that says whether the person is a "Lead" or a "Contact". */
  type: text,
  firstName: sentFrom("firstName"),
  lastName: sentFrom("lastName"),
  email: sentFrom("email"),
  title: sentFrom("jobTitle"),
  companyName: sentFrom("companyName"),
  description: sentFrom("description"),
  phoneNumber: sentFrom("phone"),
});

const salesforceIntegrationSchema = schema({
  clientId: text,
  clientSecret: credential,
  /** The connection leads to the test environment of the outside system. */
  isTestCredentials: flag,
  /** The short name of the integration that reads this customer's data. */
  connectorName: text,
  refreshToken: credential,
  accessToken: credential,
  instanceUrl: text,
  eventsList: list,
  "eventsList.$": Event,
  /** The outside event to which changes are sent, and the state that its members get. */
  webhookSyncEvent: text,
  status: text,
  plainEventId: { type: Boolean, optional: true, defaultValue: false },
  orbelintSyncMap: { type: orbelintSyncMap, optional: true },
}).extend(IntegrationBase);

export default salesforceIntegrationSchema;
