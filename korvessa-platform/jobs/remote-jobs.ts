/*
 * Lets other servers hand in jobs through one method and checks a call before a job is made. The
 * secret comes first, then the shape of type, params and options, and only then the collection is
 * touched. The tables of options hold one check per field, and a single function applies them, for
 * nested timing too.
 */
import { createHash, timingSafeEqual } from "node:crypto";
import { getCollection } from "korvessa-platform/collection/registry";
import { MethodError } from "korvessa-platform/errors";
import { JobCollection } from "korvessa-platform/jobs/job-collection";
import type { JobData } from "korvessa-platform/jobs/job-document";
import { isPriority } from "korvessa-platform/jobs/job-options";
import type { JobOptions } from "korvessa-platform/jobs/job-options";
import { newDocumentId } from "korvessa-platform/methods/document-ids";
import { registerMethod } from "korvessa-platform/methods/registry";
import { setting } from "korvessa-platform/settings";

const isRecord = (value: unknown): value is JobData =>
  typeof value === "object" && value !== null && !Array.isArray(value);

/**
 * The digest has 32 bytes for a text of any length, and timingSafeEqual throws when its two
 * buffers differ in length.
 */
const digest = (text: string): Buffer => createHash("sha256").update(text).digest();

/** Compares in the same time whatever the texts are. */
function isSecret(given: unknown): boolean {
  const secret = setting("jobsSecretKey");
  // Hashing a number or undefined would throw, so a key that is no string is answered with false
  // here.
  if (typeof secret !== "string" || secret === "" || typeof given !== "string") return false;
  return timingSafeEqual(digest(given), digest(secret));
}

/**
 * Zero and fractions pass, while NaN fails the comparison.
 */
const isCount = (value: unknown): boolean => typeof value === "number" && value >= 0;
const isDate = (value: unknown): boolean => value instanceof Date;

const TIMING = {
  retries: isCount,
  repeats: isCount,
  wait: isCount,
  until: isDate,
  backoff: (value: unknown) => value === "constant" || value === "exponential",
};

const OPTIONS = {
  priority: isPriority,
  // Takes a plain number such as 3 or a record such as {retries: 3, wait: 1000}. The function fits
  // is declared further down, which works because this runs only when a call comes in.
  retry: (value: unknown) => isCount(value) || fits(value, TIMING),
  repeat: (value: unknown) => isCount(value) || typeof value === "boolean" || fits(value, TIMING),
  delay: isCount,
  after: isDate,
};

/**
 * A field that is missing or null counts as fitting, so {} passes.
 */
const fits = (value: unknown, fields: Readonly<Record<string, (value: unknown) => boolean>>): boolean =>
  isRecord(value) &&
  Object.entries(fields).every(([name, accepts]) => value[name] == null || accepts(value[name]));

const isJobOptions = (value: unknown): value is JobOptions => fits(value, OPTIONS);

/**
 * Takes jobs from other servers: {`secretKey`, `type`, `params`, `options`} → the job's id. Whoever knows the
 * secret may have any work done, so without one in the settings nobody may. A call that is repeated with its key
 * makes no second job, however late it comes.
 */
registerMethod("jobs.create", (job) => {
  // The record test must come first, since reading a key of null would throw.
  if (!isRecord(job) || !isSecret(job["secretKey"]))
    throw new MethodError("permission-denied", "The secret key of the jobs service is missing or wrong");
  const { type, params, options } = job;
  const data = params ?? {};
  const chosen = options ?? {};
  if (typeof type !== "string" || !isRecord(data) || !isJobOptions(chosen))
    throw new MethodError("invalid-job", "A job has a type, params and known options");
  const jobs = getCollection("jobs");
  if (!(jobs instanceof JobCollection)) throw new Error('The collection "jobs" keeps no jobs');
  const _id = newDocumentId("jobs");
  // An id that already has a job is answered as it is, without creating anything.
  return jobs.findOne(_id) ? _id : jobs.create(type, data, chosen, _id);
});
