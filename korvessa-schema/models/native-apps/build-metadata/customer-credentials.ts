import { schema } from "korvessa-schema/schema";
import { secret } from "korvessa-schema/utils/secret";

const text = { type: String, optional: true } as const;

/** With these an app is signed in the customer's own name. */
const customerCredentialsSchema = schema({
  provisioningProfileId: text,
  distributionCertificateId: text,
  distributionCertificatePassword: { ...text, ...secret() },
  pushNotificationCertificateId: text,
  pushNotificationCertificatePassword: { ...text, ...secret() },
});

export default customerCredentialsSchema;
