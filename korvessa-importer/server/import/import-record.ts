import type { ImportContext, Imported, Outcome } from "korvessa-importer/server/import/context";
import type { Fate } from "korvessa-importer/server/import/criteria";
import {
  completeSession,
  findPrivateMeeting,
  findSession,
  importPrivateMeeting,
  importSession,
} from "korvessa-importer/server/import/meetings";
import { findOrganization, importOrganization } from "korvessa-importer/server/import/organizations";
import { findPerson, importPerson } from "korvessa-importer/server/import/people";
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

const { MEETINGS, ORGANIZATIONS_PROFILES, PEOPLE_PROFILES } = COLLECTIONS_NAMES;
const sessions: Model = {
  collectionName: MEETINGS,
  find: findSession,
  save: importSession,
  complete: completeSession,
};

/** What the rows of each data model become. */
export const MODELS: Readonly<Record<string, Model | undefined>> = {
  [DATA_MODEL_NAMES.PEOPLE]: { collectionName: PEOPLE_PROFILES, find: findPerson, save: importPerson },
  [DATA_MODEL_NAMES.AGENDA_PARENTS]: sessions,
  [DATA_MODEL_NAMES.AGENDA]: sessions,
  [DATA_MODEL_NAMES.PRIVATE_MEETINGS]: {
    collectionName: MEETINGS,
    find: findPrivateMeeting,
    save: importPrivateMeeting,
  },
  [DATA_MODEL_NAMES.ORGANIZATIONS]: {
    collectionName: ORGANIZATIONS_PROFILES,
    find: findOrganization,
    save: importOrganization,
  },
};

/** Some systems end their lists with a row of nothing. */
const isEmpty = ({ fields, labels, people }: Row): boolean =>
  [fields, labels, people].every((part) => Object.keys(part).length === 0);

export function importRow(row: Row, fate: Fate, { find, save }: Model, context: ImportContext): Outcome {
  if (fate === "ignore" || isEmpty(row)) return { how: "ignored" };
  if (fate === "import") return save(row, context);
  const existing = find(row, context);
  if (!existing) return { how: "ignored" };
  const communityId = context.community._id;
  const removed = getCollection(context.collectionName).remove({ _id: existing._id, communityId });
  return { how: removed > 0 ? "removed" : "ignored", id: existing._id };
}
