import builder from "korvessa-collections/collections/helpers/builder";
import { stored } from "korvessa-collections/collections/helpers/stored";
import aggregatable from "korvessa-collections/collections/mixins/aggregatable";
import common from "korvessa-collections/collections/mixins/common";
import hooks from "korvessa-collections/collections/mixins/hooks";
import queryable2 from "korvessa-collections/collections/mixins/queryable2";
import { redisNamespaceble } from "korvessa-collections/collections/mixins/redis-namespaceble";
import { timestampable } from "korvessa-collections/collections/mixins/timestampable";
import { mix } from "korvessa-collections/helpers/mix";
import CeuCreditModel from "korvessa-collections/models/meetings/ceu-credit";
import * as ceuCreditsQueries from "korvessa-collections/query-builders/meetings/ceu-credits";
import { ceuCreditSchema } from "korvessa-schema/models/meetings/ceu-credit";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** Credits for continuing education. */
class CeuCreditsCollection extends mix(
  stored({
    name: COLLECTIONS_NAMES.CEU_CREDITS,
    schema: ceuCreditSchema,
    record: CeuCreditModel,
    associations: {
      person: COLLECTIONS_NAMES.PEOPLE,
      meeting: COLLECTIONS_NAMES.MEETINGS,
    },
  }),
  hooks,
  common,
  aggregatable,
  timestampable,
  redisNamespaceble,
  queryable2(ceuCreditsQueries),
) {}

declare module "korvessa-platform/collection/registry" {
  interface Collections {
    "ceu-credits": CeuCreditsCollection;
  }
}

export const CeuCredits = builder(CeuCreditsCollection, COLLECTIONS_NAMES.CEU_CREDITS);

export default CeuCredits;
