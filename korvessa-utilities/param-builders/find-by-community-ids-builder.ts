/*
 * Finds records whose `communityId` is among the terms' `communityIds`; an empty list sets no
 * condition, so all communities pass.
 */
import { holdsOneOf, idsSchema } from "korvessa-utilities/lib/query-builder/ids";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

export const findByCommunitiesConverter = holdsOneOf("communityIds", "communityId", { emptyMeansAll: true });

export const findByCommunitiesIdBuilder = paramBuilder(idsSchema("communityIds"), findByCommunitiesConverter);
