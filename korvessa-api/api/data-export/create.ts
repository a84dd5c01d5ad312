import { exportSchema } from "korvessa-api/api/data-export/export";
import { scoped } from "korvessa-api/utils/methods";
import { forMembers } from "korvessa-api/utils/methods/authorizable";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import { getCollection } from "korvessa-platform/collection/registry";
import type { DocumentOf } from "korvessa-platform/schema/schema";
import { scopedSchema } from "korvessa-schema/types/helpers/scoped";
import { JOB_TYPES } from "korvessa-utilities/constants/jobs/types";

const argumentSchema = exportSchema.extend(scopedSchema);

/** Has a file made of what the caller may read of a list. Answers the job, whose result is the file's address. */
export const createDataExport = new ValidatedMethod<DocumentOf<typeof argumentSchema>, string | null>({
  name: "dataExport/create",
  schema: argumentSchema,
  isCleaned: true,
  authorizable: forMembers,
  mixins: [scoped],
  run({ siteId: _siteId, ...wanted }) {
    const { isSimulation, userId, communityId, accountId } = this;
    if (isSimulation) return null;
    return getCollection("jobs").create(JOB_TYPES.EXPORT_DATA, { ...wanted, userId, communityId, accountId });
  },
});
