import { createQueryBuilder } from "korvessa-utilities/lib/query-builder/query-builder";
import { findByCommunitiesIdBuilder } from "korvessa-utilities/param-builders/find-by-community-ids-builder";
import oldestFirst from "korvessa-collections/query-builders/options-oldest-first";

/** An empty list means the sites of all communities: no publication may pass one on. */
export default createQueryBuilder(findByCommunitiesIdBuilder, oldestFirst);
