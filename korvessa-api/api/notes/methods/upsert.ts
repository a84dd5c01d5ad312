import { isFields } from "korvessa-platform/ejson";
import { getCollection } from "korvessa-platform/collection/registry";
import type { UpdateResult } from "korvessa-platform/collection/table";
import { scoped, upsertable } from "korvessa-api/utils/methods";
import { permissable } from "korvessa-api/utils/methods/permissable";
import { step } from "korvessa-api/utils/methods/step";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import { notesUpsertSchema } from "korvessa-schema/api/notes/upsert";
import type { DocumentOf } from "korvessa-platform/schema/schema";
import { textOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { CRUD, GROUPS, TARGET_ROLES } from "korvessa-utilities/constants/permissions";

const GAP = "\n\n";

/** Everybody has one note on a meeting, and writes to no other. */
const callersNote = step(({ personId = null }, { selector, doc, ...rest }, next) =>
  next?.({
    ...rest,
    selector: { ...(isFields(selector) && selector), personId },
    doc: { ...(isFields(doc) && doc), personId },
  }),
);

/** A note that was written without a connection leaves what another device has saved since below it. */
const besideNewer = step(({ communityId }, { basedOn, ...argument }, next) => {
  const { selector, changes } = argument;
  if (typeof basedOn !== "string" || !isFields(selector) || !isFields(changes)) return next?.(argument);
  const stored = getCollection(COLLECTIONS_NAMES.NOTES).findOne({ ...selector, communityId })?.notes ?? "";
  if ([basedOn.trim(), textOf(changes, "notes")].includes(stored)) return next?.(argument);
  // Of what the same device has sent before only the rest is new.
  const newer = stored.startsWith(`${basedOn}${GAP}`) ? stored.slice(basedOn.length + GAP.length) : stored;
  const notes = [textOf(changes, "notes"), newer].filter(Boolean).join(GAP);
  return next?.({ ...argument, changes: { ...changes, notes } });
});

/** Stores what the caller has written down about a meeting. */
export const notesUpsert = new ValidatedMethod<DocumentOf<typeof notesUpsertSchema>, UpdateResult>({
  name: "notes#upsert",
  schema: notesUpsertSchema,
  authorizable: { loggedInOnly: true },
  mixins: [
    upsertable(COLLECTIONS_NAMES.NOTES),
    besideNewer,
    callersNote,
    permissable({ target: TARGET_ROLES.NOTES, can: CRUD.CREATE, group: GROUPS.MEETINGS }),
    scoped,
  ],
});
