import { DocumentCollection } from "korvessa-platform/collection/collection";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** What outside systems have answered, by the run that has read it, for who looks for the cause of a wrong record. */
export const rawContents = new DocumentCollection<
  Readonly<{ _id: string; communityId: string; rawData: string }>
>(COLLECTIONS_NAMES.IMPORT_RUN_JSON_CONTENTS);
