/*
 * Finds records by the `recipientPersonId` that the terms must have.
 */
import { createFindByIdKindBuilder } from "./find-by-id-kind-builder";

export const findByRecipientPersonIdBuilder = createFindByIdKindBuilder("recipientPersonId");
