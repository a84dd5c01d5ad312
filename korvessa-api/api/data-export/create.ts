/*
 * Lets a member order an export and queues the job that makes it. `mayExport` decides before `run`
 * is reached; `run` then stores what is wanted together with who is to read it, since the job
 * works later, outside this call.
 */
import { exportSchema } from "korvessa-api/api/data-export/export";
import { scoped } from "korvessa-api/utils/methods";
import { isAdministrator } from "korvessa-api/utils/access/standing";
import { forMembers, type Rule } from "korvessa-api/utils/methods/authorizable";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import { signInOf } from "korvessa-platform/accounts/sessions";
import { getCollection } from "korvessa-platform/collection/registry";
import type { DocumentOf } from "korvessa-platform/schema/schema";
import { scopedSchema } from "korvessa-schema/types/helpers/scoped";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { EXPORT_TYPES } from "korvessa-utilities/constants/export";
import { JOB_TYPES } from "korvessa-utilities/constants/jobs/types";

const argumentSchema = exportSchema.extend(scopedSchema);

/** A list of people is taken along only where the community allows it. */
const mayExport: Rule = (call, argument) => {
  if (!forMembers(call, argument)) return false;
  const { personId, communityId } = call;
  // One of three is enough: another type of export, an administrator, or the community's
  // permission. A community that is not found counts as not allowing it.
  return (
    argument["exportType"] !== EXPORT_TYPES.PEOPLE.value ||
    isAdministrator(personId, communityId) ||
    Boolean(getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne(communityId)?.isAppExportAllowed)
  );
};

/** Has a file made of what the caller may read of a list. Answers the job, whose result is the file's address. */
export const createDataExport = new ValidatedMethod<DocumentOf<typeof argumentSchema>, string | null>({
  name: "dataExport/create",
  schema: argumentSchema,
  isCleaned: true,
  authorizable: mayExport,
  mixins: [scoped],
  run({ siteId: _siteId, ...wanted }) {
    const { isSimulation, userId, communityId, accountId, connection } = this;
    if (isSimulation) return null;
    const { mailedTo } = signInOf(connection) ?? {};
    // Left out altogether when the sign-in has no mailedTo, so the job's data carries no undefined
    // key.
    const reader = { userId, communityId, accountId, ...(mailedTo !== undefined && { mailedTo }) };
    // The reader is spread last, so its communityId from the call wins over one among the
    // arguments.
    return getCollection("jobs").create(JOB_TYPES.EXPORT_DATA, { ...wanted, ...reader });
  },
});
