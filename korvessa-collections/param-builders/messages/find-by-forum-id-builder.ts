/*
 * Selects messages by their `forumId` through the shared id builder.
 */
import { createFindByIdKindBuilder } from "korvessa-utilities/param-builders/find-by-id-kind-builder";

export default createFindByIdKindBuilder("forumId");
