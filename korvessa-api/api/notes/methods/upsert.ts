import { isFields } from "korvessa-platform/ejson";
import type { UpdateResult } from "korvessa-platform/collection/table";
import { scoped, upsertable } from "korvessa-api/utils/methods";
import { permissable } from "korvessa-api/utils/methods/permissable";
import { step } from "korvessa-api/utils/methods/step";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import { notesUpsertSchema } from "korvessa-schema/api/notes/upsert";
import type { DocumentOf } from "korvessa-platform/schema/schema";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { CRUD, GROUPS, TARGET_ROLES } from "korvessa-utilities/constants/permissions";

/** Everybody has one note on a meeting, and writes to no other. */
const callersNote = step(({ personId = null }, { selector, doc, ...rest }, next) =>
  next?.({
    ...rest,
    selector: { ...(isFields(selector) && selector), personId },
    doc: { ...(isFields(doc) && doc), personId },
  }),
);

/** Stores what the caller has written down about a meeting. */
export const notesUpsert = new ValidatedMethod<DocumentOf<typeof notesUpsertSchema>, UpdateResult>({
  name: "notes#upsert",
  schema: notesUpsertSchema,
  authorizable: { loggedInOnly: true },
  mixins: [
    upsertable(COLLECTIONS_NAMES.NOTES),
    callersNote,
    permissable({ target: TARGET_ROLES.NOTES, can: CRUD.CREATE, group: GROUPS.MEETINGS }),
    scoped,
  ],
});
