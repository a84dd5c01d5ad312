/*
 * Filters memberships by one required meeting id alone, with no community condition, so matches
 * from other communities come back too.
 */
import optionsForFind from "korvessa-collections/query-builders/options-for-find";
import { createQueryBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import { findByMeetingIdBuilder } from "korvessa-utilities/param-builders/find-by-meeting-id-builder";

export default createQueryBuilder(findByMeetingIdBuilder(), optionsForFind);
