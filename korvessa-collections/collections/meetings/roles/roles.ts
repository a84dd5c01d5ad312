/*
 * Stores the roles that people have in meetings and answers which role ids belong to a key. A
 * write may describe a label under _label: the before hooks turn it into a labelId, and the after
 * hooks then let those who carry that label read rehearsed meetings. Both halves work on the
 * server alone, so elsewhere a write passes through without either. The finders that take a key
 * all go through findRolesIdsByKey.
 */
import type { NewDocument } from "korvessa-platform/collection/collection";
import { getCollection } from "korvessa-platform/collection/registry";
import type { Modifier, Selector } from "korvessa-platform/documents/types";
import { isFields } from "korvessa-platform/ejson";
import { isServer } from "korvessa-platform/environment";
import {
  findOrCreateHiddenMeetingPermission,
  findOrCreateLabelByNameOrId,
} from "korvessa-collections/collections/meetings/roles/helpers";
import builder from "korvessa-collections/collections/helpers/builder";
import { stored } from "korvessa-collections/collections/helpers/stored";
import aggregatable from "korvessa-collections/collections/mixins/aggregatable";
import { collectionEnhanceable } from "korvessa-collections/collections/mixins/collection-enhanceable";
import common from "korvessa-collections/collections/mixins/common";
import emitEvent from "korvessa-collections/collections/mixins/emit-event";
import hooks, {
  type AfterInsert,
  type AfterUpdate,
  type BeforeInsert,
  type BeforeUpdate,
} from "korvessa-collections/collections/mixins/hooks";
import persistable from "korvessa-collections/collections/mixins/persistable";
import queryable2 from "korvessa-collections/collections/mixins/queryable2";
import { redisNamespaceble } from "korvessa-collections/collections/mixins/redis-namespaceble";
import { timestampable } from "korvessa-collections/collections/mixins/timestampable";
import trackRemoves from "korvessa-collections/collections/mixins/track-removes";
import { mix } from "korvessa-collections/helpers/mix";
import type Label from "korvessa-collections/models/labels/label";
import MeetingRole from "korvessa-collections/models/meetings/role";
import * as rolesQueries from "korvessa-collections/query-builders/meetings/roles";
import roleSchema from "korvessa-schema/models/meetings/role";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { ROLES_KEYS, type RoleKey } from "korvessa-utilities/constants/roles";

/** As what people take part in meetings. */
class RolesCollection extends mix(
  stored({
    name: COLLECTIONS_NAMES.MEETINGS_ROLES,
    schema: roleSchema,
    record: MeetingRole,
    associations: {
      label: COLLECTIONS_NAMES.LABELS,
    },
  }),
  aggregatable,
  hooks,
  common,
  timestampable,
  trackRemoves(),
  redisNamespaceble,
  queryable2(rolesQueries),
  persistable,
  collectionEnhanceable(),
  emitEvent,
) {
  /** The role of whoever takes part without having been given one. */
  findDefaultRolesIds(communityId: string): string[] {
    return this.findRolesIdsByKey([communityId], ROLES_KEYS.ATTENDEE);
  }

  /**
   * Excludes just the one key, so tentative and unanswered roles are in the result too, as are
   * roles that have no key, since $ne also matches a missing field.
   */
  findRolesIdsByNotDeclined(communityId: string): string[] {
    return this.findRolesIdsByKey([communityId], { $ne: ROLES_KEYS.DECLINED });
  }

  /**
   * The key goes into the selector as it is, so a plain key works as well as a condition such as {
   * $nin: [...] }. The ids of several communities come back in one flat list that doesn't tell
   * whose they are; an empty list of communities finds nothing.
   */
  findRolesIdsByKey(communitiesIds: readonly string[], key: RoleKey | Selector): string[] {
    const selector = { communityId: { $in: communitiesIds }, key };
    return this.find(selector, { fields: { _id: 1 } }).map(({ _id }) => _id);
  }

  /** The labels that people receive with one of the community's roles. */
  findLabels({ communityId }: Readonly<{ communityId: string }>): Label[] {
    // Roles without a label add undefined here, which matches no label's id. A label that two
    // roles share comes back once, as the labels are looked up by id and not role by role.
    const ids = this.find({ communityId }).map(({ labelId }) => labelId);
    return getCollection(COLLECTIONS_NAMES.LABELS)
      .find({ _id: { $in: ids }, communityId })
      .fetch();
  }

  /**
   * The label is settled before the inherited hooks run, so that they already see the labelId in
   * the document that they are given.
   */
  override beforeInsert(...[document, options, context]: BeforeInsert): NewDocument {
    return super.beforeInsert(withLabel(document, document["communityId"]), options, context);
  }

  /**
   * The permission needs the stored role, because #showRehearsals reads it back by its id; before
   * the insert there would be nothing to find.
   */
  override afterInsert(...[id, document, options, context]: AfterInsert): void {
    super.afterInsert(id, document, options, context);
    this.#showRehearsals([id]);
  }

  override beforeUpdate(...[selector, modifier, options, context]: BeforeUpdate): Modifier {
    const { $set } = modifier;
    // A label is looked for and created within one community, so that has to be known first. What
    // the update sets goes before what the selector says, and the stored role is read only when
    // neither names a community.
    const communityId =
      $set?.["communityId"] ?? selector["communityId"] ?? this.findOne(selector)?.communityId;
    // The modifier is copied and not altered, so the caller's object stays as it was. Without a
    // _label in $set it goes on unchanged.
    const labelled = $set?.["_label"] ? { ...modifier, $set: withLabel($set, communityId) } : modifier;
    return super.beforeUpdate(selector, labelled, options, context);
  }

  override afterUpdate(...[selector, modifier, options, result, context]: AfterUpdate): void {
    super.afterUpdate(selector, modifier, options, result, context);
    // Asks for labelId and not for _label, so an update that sets the id of a label directly
    // counts too. One that leaves the label alone causes no reads or permissions here.
    if (modifier.$set?.["labelId"]) this.#showRehearsals(context.changedIds ?? []);
  }

  /** Whoever has a part in a meeting, such as its speakers, sees it before the audience does. */
  #showRehearsals(ids: readonly string[]): void {
    if (!isServer) return;
    // The roles are read anew because an update's modifier need not hold their community or say
    // whether they are system roles. Those and roles without a label are passed over.
    for (const { communityId, labelId, isSystem } of this.find({ _id: { $in: ids } }).fetch())
      if (labelId && !isSystem) findOrCreateHiddenMeetingPermission({ communityId, labelId });
  }
}

/** The fields with the id of the label that a form describes. */
function withLabel<Given extends NewDocument>(fields: Given, communityId: unknown): Given {
  const { _label } = fields;
  // Without a community, or when _label is no set of fields, the given object itself comes back,
  // not a copy.
  if (!isServer || !isFields(_label) || typeof communityId !== "string") return fields;
  const labelId = findOrCreateLabelByNameOrId({ communityId, _label });
  // The helper gives null when it neither finds a label nor can make one, for example in a
  // community without ribbons. The role is then written without a new labelId instead of being
  // refused. An id that is found replaces a labelId given beside the description.
  return labelId ? { ...fields, labelId } : fields;
}

/**
 * Tells TypeScript that getCollection("meetings-roles") gives this class, so that callers can use
 * its own methods, such as findDefaultRolesIds.
 */
declare module "korvessa-platform/collection/registry" {
  interface Collections {
    "meetings-roles": RolesCollection;
  }
}

const Roles = builder(RolesCollection, COLLECTIONS_NAMES.MEETINGS_ROLES);

export default Roles;
