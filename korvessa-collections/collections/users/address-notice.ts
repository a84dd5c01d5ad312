import { Id, schema } from "korvessa-platform/schema/schema";

/** The outside work that tells an address that its owner signs in with another one now. */
export const ADDRESS_NOTICE = "ADDRESS_NOTICE";

export const addressNoticeSchema = schema({ userId: Id, communityId: Id, address: String });
