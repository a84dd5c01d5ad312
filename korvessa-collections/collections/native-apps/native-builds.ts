/*
 * Defines the collection that keeps native build documents in the shape of nativeBuildSchema. The
 * class body is empty: storage comes from stored, and the rest from the mixins that follow it in
 * the mix call. The builder call at the end makes the exported collection and is given the same
 * name constant as stored.
 */
import builder from "korvessa-collections/collections/helpers/builder";
import { stored } from "korvessa-collections/collections/helpers/stored";
import common from "korvessa-collections/collections/mixins/common";
import hooks from "korvessa-collections/collections/mixins/hooks";
import persistable from "korvessa-collections/collections/mixins/persistable";
import removable from "korvessa-collections/collections/mixins/removable";
import { timestampable } from "korvessa-collections/collections/mixins/timestampable";
import { mix } from "korvessa-collections/helpers/mix";
import nativeBuildSchema from "korvessa-schema/models/native-apps/native-build";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** Requests to build a community's own phone app. */
class NativeBuildsCollection extends mix(
  stored({
    name: COLLECTIONS_NAMES.NATIVE_APPS_NATIVE_BUILDS,
    schema: nativeBuildSchema,
  }),
  hooks,
  common,
  timestampable,
  persistable,
  removable,
) {}

/**
 * Merged into the registry's interface for the type checker alone; it adds nothing at run time.
 */
declare module "korvessa-platform/collection/registry" {
  interface Collections {
    "native-apps-native-builds": NativeBuildsCollection;
  }
}

export default builder(NativeBuildsCollection, COLLECTIONS_NAMES.NATIVE_APPS_NATIVE_BUILDS);
