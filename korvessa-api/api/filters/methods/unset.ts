/*
 * Detaches a saved filter from what uses it, for administrators. The argument has the same three
 * keys as in saving, and the community comes from the call's participant. The work itself is done
 * by the filters collection.
 */
import { filterUseSchema } from "korvessa-api/api/filters/methods/use";
import { scoped } from "korvessa-api/utils/methods";
import { forAdministrators } from "korvessa-api/utils/methods/authorizable";
import { collectionHere } from "korvessa-api/utils/methods/collection-of";
import { participant } from "korvessa-api/utils/methods/participant";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import type { DocumentOf } from "korvessa-platform/schema/schema";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** A list, a campaign or the game goes on without its saved filter. */
export const unset = new ValidatedMethod<DocumentOf<typeof filterUseSchema>, void>({
  name: "filters#unset",
  schema: filterUseSchema,
  isCleaned: true,
  authorizable: forAdministrators,
  mixins: [scoped],
  // Keys left out are passed on as null or false, not dropped: { campaignId: "c1" } becomes
  // widgetConfigId null, campaignId "c1" and isGamePlayerSelector false.
  run({ widgetConfigId = null, campaignId = null, isGamePlayerSelector = false }) {
    const { communityId } = participant(this);
    collectionHere(COLLECTIONS_NAMES.FILTERS).unset({
      widgetConfigId,
      campaignId,
      isGamePlayerSelector,
      communityId,
    });
  },
});
