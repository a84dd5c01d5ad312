import type { ImportContext, Imported, Outcome } from "korvessa-importer/server/import/context";
import type { Fate } from "korvessa-importer/server/import/criteria";
import {
  completeSession,
  findPrivateMeeting,
  findSession,
  importPrivateMeeting,
  importSession,
} from "korvessa-importer/server/import/meetings";
import { newsOf, noteImport } from "korvessa-importer/server/import/last-import";
import { findOrganization, importOrganization } from "korvessa-importer/server/import/organizations";
import { findPerson, findRegistered, importPerson } from "korvessa-importer/server/import/people";
import type { Row } from "korvessa-importer/server/import/row";
import { getCollection } from "korvessa-platform/collection/registry";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { DATA_MODEL_NAMES } from "korvessa-utilities/constants/data-import";

type Model = Readonly<{
  collectionName: Imported;
  find: (row: Row, context: ImportContext) => Readonly<{ _id: string }> | undefined;
  save: (row: Row, context: ImportContext) => Outcome;
  /** What takes long, and follows when all rows are there. It may be done twice. */
  complete?: (row: Row, context: ImportContext) => Promise<void>;
}>;

/** Saves what a row says anew, and notes it. Whom and what it names waits where that is `completed` later. */
const saveNews =
  <Existing extends Readonly<{ _id: string }>>(
    find: (row: Row, context: ImportContext) => Existing | undefined,
    save: (row: Row, existing: Existing | undefined, context: ImportContext) => Outcome,
    { isCompleted = false } = {},
  ): Model["save"] =>
  (given, context) => {
    const existing = find(given, context);
    const { row, kept, values, references } = newsOf(given, existing, context);
    const outcome = save(row, existing, context);
    const brought = isCompleted ? values : { ...values, ...references };
    if (outcome.id) noteImport(outcome.id, brought, context, { isNew: !existing });
    return { ...outcome, kept };
  };

const { MEETINGS, ORGANIZATIONS_PROFILES, PEOPLE_PROFILES } = COLLECTIONS_NAMES;
const sessions: Model = {
  collectionName: MEETINGS,
  find: findSession,
  save: saveNews(findSession, importSession, { isCompleted: true }),
  complete: completeSession,
};

/** What the rows of each data model become. */
export const MODELS: Readonly<Record<string, Model | undefined>> = {
  [DATA_MODEL_NAMES.PEOPLE]: {
    collectionName: PEOPLE_PROFILES,
    find: findRegistered,
    save: saveNews(findPerson, importPerson),
  },
  [DATA_MODEL_NAMES.AGENDA_PARENTS]: sessions,
  [DATA_MODEL_NAMES.AGENDA]: sessions,
  [DATA_MODEL_NAMES.PRIVATE_MEETINGS]: {
    collectionName: MEETINGS,
    find: findPrivateMeeting,
    save: saveNews(findPrivateMeeting, importPrivateMeeting),
  },
  [DATA_MODEL_NAMES.ORGANIZATIONS]: {
    collectionName: ORGANIZATIONS_PROFILES,
    find: findOrganization,
    save: saveNews(findOrganization, importOrganization),
  },
};

/** Some systems end their lists with a row of nothing. */
const isEmpty = ({ fields, labels, people }: Row): boolean =>
  [fields, labels, people].every((part) => Object.keys(part).length === 0);

export const EMPTY = "No column that is read holds anything";

/** Whoever wants to come to a meeting that the file takes out of the programme hears that it is canceled. */
function cancelAhead(meetingId: string): void {
  const meeting = getCollection(MEETINGS).findOne(meetingId);
  if (meeting && !meeting.hasEnded(0)) meeting.cancel();
}

export function importRow(row: Row, fate: Fate, { find, save }: Model, context: ImportContext): Outcome {
  if (fate === "ignore") return { how: "ignored" };
  if (isEmpty(row)) return { how: "ignored", notes: [EMPTY] };
  if (fate === "import") return save(row, context);
  const existing = find(row, context);
  if (!existing) return { how: "ignored" };
  const communityId = context.community._id;
  if (context.collectionName === MEETINGS) cancelAhead(existing._id);
  const removed = getCollection(context.collectionName).remove({ _id: existing._id, communityId });
  return { how: removed > 0 ? "removed" : "ignored", id: existing._id };
}
