/*
 * Saves a filter for administrators, creating it or updating the one that exists. The schema joins
 * the filter form with the keys that tell where the filter is used, so a single argument carries
 * both. What remains after removing a few fields goes to the collection, whose filter is the
 * answer.
 */
import type { Filter } from "korvessa-collections/models/filter";
import { filterUseSchema } from "korvessa-api/api/filters/methods/use";
import { scoped } from "korvessa-api/utils/methods";
import { forAdministrators } from "korvessa-api/utils/methods/authorizable";
import { collectionHere } from "korvessa-api/utils/methods/collection-of";
import { participant } from "korvessa-api/utils/methods/participant";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import { filtersForm } from "korvessa-schema/components/filters/form";
import type { DocumentOf } from "korvessa-platform/schema/schema";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { omit } from "korvessa-vendor/lodash";

/**
 * Shares its usage keys with filters#unset, so a change to filterUseSchema affects both methods.
 */
const argumentSchema = filtersForm.extend(filterUseSchema);

type Checked = DocumentOf<typeof argumentSchema>;
/** The key follows from the name. */
type Argument = Omit<Checked, "key"> & Partial<Pick<Checked, "key">>;

/** Saves the filter of a list, a campaign or the game, and answers it. */
export const upsert = new ValidatedMethod<Argument, Filter | undefined>({
  name: "filters#upsert",
  schema: argumentSchema,
  isCleaned: true,
  authorizable: forAdministrators,
  mixins: [scoped],
  run(given) {
    const { communityId } = participant(this);
    // Scope ids and timestamps that come with the argument are not written to the filter.
    const filter = omit(given, ["accountId", "siteId", "createdAt", "updatedAt"]);
    // communityId stands last, so the participant's community wins over one in the argument.
    return collectionHere(COLLECTIONS_NAMES.FILTERS).createOrUpdate({ ...filter, communityId });
  },
});
