import { schema } from "korvessa-schema/schema";
import { secret } from "korvessa-schema/utils/secret";

export const text = { type: String, optional: true } as const;
export const flag = { type: Boolean, optional: true } as const;
export const number = { type: Number, optional: true } as const;
export const date = { type: Date, optional: true } as const;
export const list = { type: Array, optional: true } as const;

/** What the server presents to the outside system: a password, a key or a token. */
export const requiredCredential = { type: String, ...secret() } as const;
export const credential = { ...requiredCredential, optional: true } as const;

/** An event of the outside system, for an administrator to choose. */
export const Event = schema({ eventId: text, eventName: text });

export const Organization = schema({ organizationId: String, organizationName: String });
