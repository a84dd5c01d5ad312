/*
 * Defines the collection of custom fields and what follows when one is added, changed or removed.
 * An insert first gets its defaults and a free name. Once a write is done, the hooks pass the
 * stored attributes, or the removed documents, to the helpers, which adjust permission roles and
 * queue jobs that write the affected records again. Each hook calls its inherited version first
 * and then adds its own step. Defaults and names are worked out in the browser too, while roles
 * and jobs are left to the server.
 */
import type { NewDocument } from "korvessa-platform/collection/collection";
import { findCollection } from "korvessa-platform/collection/registry";
import { isServer } from "korvessa-platform/environment";
import builder from "korvessa-collections/collections/helpers/builder";
import { stored } from "korvessa-collections/collections/helpers/stored";
import aggregatable from "korvessa-collections/collections/mixins/aggregatable";
import { collectionEnhanceable } from "korvessa-collections/collections/mixins/collection-enhanceable";
import common from "korvessa-collections/collections/mixins/common";
import hooks, {
  type AfterInsert,
  type AfterRemove,
  type AfterUpdate,
  type BeforeInsert,
} from "korvessa-collections/collections/mixins/hooks";
import persistable from "korvessa-collections/collections/mixins/persistable";
import queryable2 from "korvessa-collections/collections/mixins/queryable2";
import { redisNamespaceble } from "korvessa-collections/collections/mixins/redis-namespaceble";
import { timestampable } from "korvessa-collections/collections/mixins/timestampable";
import trackRemoves from "korvessa-collections/collections/mixins/track-removes";
import trackable from "korvessa-collections/collections/mixins/virtual/trackable";
import {
  createPermissions,
  handleIsEnabledAsExternalLinkChanges,
  handleIsSearchableChanges,
  handleIsUsedForPermissionsChanges,
  handleRemoval,
  setupDefaultValues,
} from "korvessa-collections/collections/profiles/helpers";
import { mix } from "korvessa-collections/helpers/mix";
import Attribute from "korvessa-collections/models/profiles/attribute";
import * as attributesQueries from "korvessa-collections/query-builders/profiles/attributes";
import attributeSchema from "korvessa-schema/models/profiles/attribute";
import { SchemaCollection } from "korvessa-schema/schema-collection";
import { camelCaseUnique } from "korvessa-schema/types/helpers/camel-case-unique";
import { ATTRIBUTE_TYPE_LABELS } from "korvessa-utilities/constants/attribute-types";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { camelCase } from "korvessa-vendor/lodash";

/** The fields that communities have added to people, organisations, meetings and surveys. */
class ProfilesAttributes extends mix(
  stored({
    name: COLLECTIONS_NAMES.PROFILES_ATTRIBUTES,
    schema: attributeSchema,
    record: Attribute,
  }),
  aggregatable,
  hooks,
  common,
  timestampable,
  trackRemoves(),
  trackable(),
  redisNamespaceble,
  queryable2(attributesQueries),
  persistable,
  collectionEnhanceable(),
) {
  /**
   * The name is chosen last, from the document as the inherited hook and the defaults have left
   * it. With `skipUniqueNameLogic` the name stays as given, even when there is none, and a labels
   * attribute without a name stays nameless. In the other cases a given name is checked as well,
   * and may be replaced.
   */
  override beforeInsert(...[given, options, context]: BeforeInsert): NewDocument {
    // Flags `isRating` and `isBoolean` in the input take precedence over the type and are dropped
    // here, so they do not reach the stored document. A rating without a count gets 5, while a
    // given count is kept.
    const document = setupDefaultValues(super.beforeInsert(given, options, context));
    const isNamed =
      options["skipUniqueNameLogic"] || (document["type"] === ATTRIBUTE_TYPE_LABELS && !document["name"]);
    return isNamed ? document : { ...document, name: this.#freeNameFor(document) };
  }

  override afterInsert(...[id, document, options, context]: AfterInsert): void {
    super.afterInsert(id, document, options, context);
    // Read back as a model, because `createPermissions` calls a method that the plain document
    // lacks.
    const attribute = isServer && document["isUsedForPermissions"] ? this.findOne(id) : undefined;
    if (attribute) createPermissions(attribute);
  }

  override afterUpdate(...[selector, modifier, options, result, context]: AfterUpdate): void {
    super.afterUpdate(selector, modifier, options, result, context);
    if (!isServer) return;
    // Without `changedIds` the query below matches nothing. An attribute missing from `prevValues`
    // counts as having had its flags off.
    const { changedIds = [], prevValues = {} } = context;
    // The attributes are fetched after the write, so each helper compares the new state with the
    // previous one. Flags are compared as booleans: going from undefined to false is no change.
    for (const attribute of this.find({ _id: { $in: changedIds } }).fetch()) {
      handleIsUsedForPermissionsChanges(attribute, prevValues);
      handleIsSearchableChanges(attribute, prevValues);
      handleIsEnabledAsExternalLinkChanges(attribute, prevValues);
    }
  }

  override afterRemove(...[selector, options, result, context]: AfterRemove): void {
    super.afterRemove(selector, options, result, context);
    // Works from the removed documents, since they can no longer be queried. Three searchable
    // attributes of one community and kind lead to a single job, not three.
    handleRemoval(context.removedItems ?? []);
  }

  /** Records keep the value under this name, beside what all of their kind have and can be asked. */
  #freeNameFor({ communityId, collectionName, name, label }: NewDocument): string {
    const kind = String(collectionName);
    const records = findCollection(kind);
    const fields = records instanceof SchemaCollection ? records.schemaOf({})?.definition : undefined;
    // A model made from a stub shows its getters and methods to the `in` check below, and the
    // schema's fields are laid over it. `Object(undefined)` gives `{}`, so a kind without a
    // collection still works. As `in` follows the prototype chain, "toString" is refused even
    // then.
    const taken = Object.assign(Object(records?._transform?.({ _id: "" })), fields);
    // Of "???" no name is left.
    const isName = (text: unknown): text is string => typeof text === "string" && camelCase(text) !== "";
    // The name goes before the label. With no name and the label "???", the wish becomes
    // "attribute".
    const wanted = [name, label].find(isName) ?? "attribute";
    // A candidate has to be free on the model and among the attributes of this community and kind.
    // Another community, or another kind in the same one, may use the same name.
    return camelCaseUnique(
      wanted,
      (candidate) =>
        !(candidate in taken) &&
        this.table.count({ selector: { communityId, collectionName, name: candidate } }) === 0,
    );
  }
}

declare module "korvessa-platform/collection/registry" {
  interface Collections {
    "profiles-attributes": ProfilesAttributes;
  }
}

/**
 * Built as the module loads, which is why programme.ts can import it for its effect alone.
 */
export const ProfilesAttributesCollection = builder(
  ProfilesAttributes,
  COLLECTIONS_NAMES.PROFILES_ATTRIBUTES,
);

export default ProfilesAttributesCollection;
