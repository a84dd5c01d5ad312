import type { FieldChoice } from "korvessa-platform/documents/types";

/** What no query for users hands out: credentials, and the picture that signs in whoever scans it. */
export const USER_FIELD_RESTRICTIONS: FieldChoice = { services: 0, loginQrCode: 0, failedLoginAttempts: 0 };

export const restrictedFields = () => ({ fields: USER_FIELD_RESTRICTIONS });
