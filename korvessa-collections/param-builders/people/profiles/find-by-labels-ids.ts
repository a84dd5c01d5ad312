/*
 * Selects profiles by the labels they carry.
 */
import { holdsOneOf, idsSchema } from "korvessa-utilities/lib/query-builder/ids";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

/**
 * With `emptyMeansAll` an empty list sets no condition, where it would otherwise match no profile.
 */
export const findByLabelsIdsConverter = holdsOneOf("labelsIds", "labelsIds", { emptyMeansAll: true });

/** Profiles with any of these labels. */
export default paramBuilder(idsSchema("labelsIds", { optional: true }), findByLabelsIdsConverter);
