import { schema } from "korvessa-platform/schema/schema";
import { text } from "korvessa-schema/types/optional";
import { secret } from "korvessa-schema/utils/secret";

/** What the server presents to the outside system: a password, a key or a token. */
export const requiredCredential = { type: String, ...secret() } as const;
export const credential = { ...requiredCredential, optional: true } as const;

/** What an outside system answers when the server signs in there. */
export const grantedToken = {
  accessToken: credential,
  tokenType: text,
  expiresIn: text,
  refreshToken: credential,
  createdAt: text,
} as const;

/** An event of the outside system, for an administrator to choose. */
export const Event = schema({ eventId: text, eventName: text });

export const Organization = schema({ organizationId: String, organizationName: String });
