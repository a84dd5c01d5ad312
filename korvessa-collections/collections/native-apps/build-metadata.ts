/*
 * Assembles the stored collection for app build metadata from a schema, a record class and a chain
 * of mixins, and exports it through the common builder. The class body is empty, so its behaviour
 * comes from the mixins; `hooks` is listed ahead of `timestampable`, which requires a base with
 * hooks.
 */
import builder from "korvessa-collections/collections/helpers/builder";
import { stored } from "korvessa-collections/collections/helpers/stored";
import common from "korvessa-collections/collections/mixins/common";
import emitEvent from "korvessa-collections/collections/mixins/emit-event";
import hooks from "korvessa-collections/collections/mixins/hooks";
import persistable from "korvessa-collections/collections/mixins/persistable";
import { timestampable } from "korvessa-collections/collections/mixins/timestampable";
import { mix } from "korvessa-collections/helpers/mix";
import { BuildMetadata } from "korvessa-collections/models/build-metadata";
import buildMetadataSchema from "korvessa-schema/models/native-apps/build-metadata/build-metadata";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** How a community's own phone app looks in the stores. */
class BuildMetadataCollection extends mix(
  stored({
    name: COLLECTIONS_NAMES.NATIVE_APPS_BUILD_METADATA,
    schema: buildMetadataSchema,
    record: BuildMetadata,
    associations: {
      appIcon: COLLECTIONS_NAMES.IMAGES,
      splashScreen: COLLECTIONS_NAMES.IMAGES,
    },
  }),
  hooks,
  common,
  persistable,
  timestampable,
  emitEvent,
) {}

/**
 * Merges this collection into the registry's types, so that code asking for it by name gets the
 * right class. It has no effect at run time.
 */
declare module "korvessa-platform/collection/registry" {
  interface Collections {
    "native-apps-build-metadata": BuildMetadataCollection;
  }
}

/**
 * The builder receives the same name constant as `stored` above; the two must stay equal.
 */
export default builder(BuildMetadataCollection, COLLECTIONS_NAMES.NATIVE_APPS_BUILD_METADATA);
