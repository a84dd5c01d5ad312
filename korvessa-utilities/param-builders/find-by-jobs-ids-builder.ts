/*
 * Finds records whose single `jobId` is among the terms' `jobsIds`; an empty list sets no
 * condition, so all jobs pass.
 */
import { holdsOneOf, idsSchema } from "korvessa-utilities/lib/query-builder/ids";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

export const findByJobsIdsSchema = idsSchema("jobsIds");
export const findByJobsIdsConverter = holdsOneOf("jobsIds", "jobId", { emptyMeansAll: true });

export const findByJobsIdsBuilder = paramBuilder(findByJobsIdsSchema, findByJobsIdsConverter);
