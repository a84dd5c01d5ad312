import builder from "korvessa-collections/collections/helpers/builder";
import { stored } from "korvessa-collections/collections/helpers/stored";
import aggregatable from "korvessa-collections/collections/mixins/aggregatable";
import common from "korvessa-collections/collections/mixins/common";
import emitEvent from "korvessa-collections/collections/mixins/emit-event";
import hooks from "korvessa-collections/collections/mixins/hooks";
import persistable from "korvessa-collections/collections/mixins/persistable";
import queryable2 from "korvessa-collections/collections/mixins/queryable2";
import { redisNamespaceble } from "korvessa-collections/collections/mixins/redis-namespaceble";
import sampleable from "korvessa-collections/collections/mixins/sampleable";
import { timestampable } from "korvessa-collections/collections/mixins/timestampable";
import trackRemoves from "korvessa-collections/collections/mixins/track-removes";
import { mix } from "korvessa-collections/helpers/mix";
import WidgetConfig from "korvessa-collections/models/widget-config";
import * as widgetConfigsQueries from "korvessa-collections/query-builders/widget-configs";
import widgetConfigSchema from "korvessa-schema/models/widget-config";
import * as widgetSchemas from "korvessa-schema/models/widget-configs";
import { ASSOCIATION_OPTION } from "korvessa-utilities/constants/associations";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import widgets from "korvessa-utilities/constants/widgets";

/** The widgets of all pages, as trees. */
class WidgetConfigsCollection extends mix(
  stored({
    name: COLLECTIONS_NAMES.WIDGET_CONFIGS,
    schema: widgetConfigSchema,
    kinds: Object.entries(widgetSchemas).map(([type, schema]) => [
      type === widgets.PHOTO_CAROUSEL || type === widgets.PHOTO_FLAT
        ? { widgetType: widgets.PHOTO, photoType: type }
        : { widgetType: type },
      schema,
    ]),
    record: WidgetConfig,
    associations: {
      styleSetting: { collection: COLLECTIONS_NAMES.STYLE_SETTINGS, onRemove: ASSOCIATION_OPTION.CASCADE },
      page: COLLECTIONS_NAMES.PAGES,
      parent: COLLECTIONS_NAMES.WIDGET_CONFIGS,
      children: { collection: COLLECTIONS_NAMES.WIDGET_CONFIGS, onRemove: ASSOCIATION_OPTION.CASCADE },
      header: { collection: COLLECTIONS_NAMES.WIDGET_CONFIGS, onRemove: ASSOCIATION_OPTION.CASCADE },
      sidebar: { collection: COLLECTIONS_NAMES.WIDGET_CONFIGS, onRemove: ASSOCIATION_OPTION.CASCADE },
      footer: { collection: COLLECTIONS_NAMES.WIDGET_CONFIGS, onRemove: ASSOCIATION_OPTION.CASCADE },
      stickyFooter: { collection: COLLECTIONS_NAMES.WIDGET_CONFIGS, onRemove: ASSOCIATION_OPTION.CASCADE },
      venueImage: { collection: COLLECTIONS_NAMES.IMAGES, onRemove: ASSOCIATION_OPTION.CASCADE },
      heroImage: { collection: COLLECTIONS_NAMES.IMAGES, onRemove: ASSOCIATION_OPTION.CASCADE },
      backgroundImage: { collection: COLLECTIONS_NAMES.IMAGES, onRemove: ASSOCIATION_OPTION.CASCADE },
      image: { collection: COLLECTIONS_NAMES.IMAGES, onRemove: ASSOCIATION_OPTION.CASCADE },
      images: { collection: COLLECTIONS_NAMES.IMAGES, onRemove: ASSOCIATION_OPTION.CASCADE },
      links: { collection: COLLECTIONS_NAMES.LINKS, onRemove: ASSOCIATION_OPTION.CASCADE },
    },
  }),
  aggregatable,
  hooks,
  common,
  timestampable,
  trackRemoves(),
  sampleable,
  redisNamespaceble,
  queryable2(widgetConfigsQueries),
  persistable,
  emitEvent,
) {}

declare module "korvessa-platform/collection/registry" {
  interface Collections {
    widgetConfigs: WidgetConfigsCollection;
  }
}

export const WidgetConfigs = builder(WidgetConfigsCollection, COLLECTIONS_NAMES.WIDGET_CONFIGS);

export default WidgetConfigs;
