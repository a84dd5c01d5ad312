import { getCollection } from "korvessa-platform/collection/registry";
import type { Modifier } from "korvessa-platform/documents/types";
import { type Fields, isFields, parse } from "korvessa-platform/ejson";
import { handleJobs } from "korvessa-platform/jobs/handlers";
import type { Job } from "korvessa-platform/jobs/job";
import { eachDocument } from "korvessa-collections/jobs/each-document";
import { schema } from "korvessa-platform/schema/schema";
import { JOB_TYPES } from "korvessa-utilities/constants/jobs/types";

/** Both are JSON texts, in which dates stay dates. */
const change = schema({ collectionName: String, selector: String, modifier: String });

function read(text: string): Fields {
  const value = parse(text);
  if (!isFields(value)) throw new Error(`No fields stand in ${text}`);
  return value;
}

const isModifier = (fields: Fields): fields is Fields & Modifier =>
  Object.entries(fields).every(([operator, values]) => operator.startsWith("$") && isFields(values));

/** Changes all records that match, each with its hooks, so that what depends on it follows. */
async function updateMany(job: Job): Promise<void> {
  const given = change.parse(job.data);
  const collection = getCollection(given.collectionName);
  const modifier = read(given.modifier);
  if (!isModifier(modifier)) throw new Error(`No change stands in ${given.modifier}`);
  await eachDocument(job, given.collectionName, read(given.selector), ({ _id, communityId }) => {
    // Other communities have fields of their own.
    collection.update(_id, modifier, { communityId, shouldSynchronize: () => false });
  });
}

handleJobs(JOB_TYPES.UPDATE_MANY, updateMany);
