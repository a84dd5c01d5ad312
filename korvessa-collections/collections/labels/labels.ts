import builder from "korvessa-collections/collections/helpers/builder";
import { stored } from "korvessa-collections/collections/helpers/stored";
import aggregatable from "korvessa-collections/collections/mixins/aggregatable";
import { collectionEnhanceable } from "korvessa-collections/collections/mixins/collection-enhanceable";
import common from "korvessa-collections/collections/mixins/common";
import countInvalidatable from "korvessa-collections/collections/mixins/count-invalidatable";
import hooks from "korvessa-collections/collections/mixins/hooks";
import persistable from "korvessa-collections/collections/mixins/persistable";
import queryable2 from "korvessa-collections/collections/mixins/queryable2";
import { redisNamespaceble } from "korvessa-collections/collections/mixins/redis-namespaceble";
import removable from "korvessa-collections/collections/mixins/removable";
import sampleable from "korvessa-collections/collections/mixins/sampleable";
import { timestampable } from "korvessa-collections/collections/mixins/timestampable";
import trackRemoves from "korvessa-collections/collections/mixins/track-removes";
import { mix } from "korvessa-collections/helpers/mix";
import Label, { LISTED_LABEL_FIELDS } from "korvessa-collections/models/labels/label";
import * as labelsQueries from "korvessa-collections/query-builders/labels";
import labelSchema from "korvessa-schema/models/labels/label";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** The tags of people, organisations, meetings and answers. */
class Labels extends mix(
  stored({
    name: COLLECTIONS_NAMES.LABELS,
    schema: labelSchema,
    record: Label,
    associations: {
      labelSet: COLLECTIONS_NAMES.LABEL_SETS,
    },
  }),
  aggregatable,
  hooks,
  common,
  timestampable,
  trackRemoves(),
  sampleable,
  redisNamespaceble,
  queryable2(labelsQueries),
  persistable,
  removable,
  countInvalidatable(),
  collectionEnhanceable(),
) {
  static readonly FIELD_RESTRICTIONS = LISTED_LABEL_FIELDS;
}

declare module "korvessa-platform/collection/registry" {
  interface Collections {
    labels: Labels;
  }
}

export const LabelsCollection = builder(Labels, COLLECTIONS_NAMES.LABELS);

export default LabelsCollection;
