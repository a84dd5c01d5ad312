import { schema } from "korvessa-platform/schema/schema";
import { text } from "korvessa-schema/types/optional";
import { secret } from "korvessa-schema/utils/secret";

/** With these an app is signed in the customer's own name. */
const customerCredentialsSchema = schema({
  provisioningProfileId: text,
  distributionCertificateId: text,
  distributionCertificatePassword: { ...text, ...secret() },
  pushNotificationCertificateId: text,
  pushNotificationCertificatePassword: { ...text, ...secret() },
});

export default customerCredentialsSchema;
