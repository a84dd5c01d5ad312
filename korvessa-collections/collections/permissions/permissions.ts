/*
 * Answers whether somebody may do something in a community, and stores the rules that decide it. A
 * question passes the switch that turns checks off, then the community's features, and then
 * `verdictOn`, which narrows the community's rule book to the rules for the person's roles, the
 * action and the target. Menu links share one such narrowing. On the writing side, default rules
 * go through `findOrCreate`, which respects what administrators have changed, and the editor's
 * rules go through `updateExisting`, which marks them as customized.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import { MethodError } from "korvessa-platform/errors";
import builder from "korvessa-collections/collections/helpers/builder";
import { stored } from "korvessa-collections/collections/helpers/stored";
import aggregatable from "korvessa-collections/collections/mixins/aggregatable";
import { collectionEnhanceable } from "korvessa-collections/collections/mixins/collection-enhanceable";
import common from "korvessa-collections/collections/mixins/common";
import emitEvent from "korvessa-collections/collections/mixins/emit-event";
import hooks from "korvessa-collections/collections/mixins/hooks";
import persistable from "korvessa-collections/collections/mixins/persistable";
import queryable2 from "korvessa-collections/collections/mixins/queryable2";
import { redisNamespaceble } from "korvessa-collections/collections/mixins/redis-namespaceble";
import removable from "korvessa-collections/collections/mixins/removable";
import { timestampable } from "korvessa-collections/collections/mixins/timestampable";
import trackRemoves from "korvessa-collections/collections/mixins/track-removes";
import {
  about,
  type Check,
  decide,
  rulesFor,
  sourceRolesOf,
  targetIdsOf,
  type Verdict,
} from "korvessa-collections/collections/permissions/check";
import { areChecksOff } from "korvessa-collections/collections/permissions/checks-off";
import { labelUpkeep } from "korvessa-collections/collections/permissions/label-upkeep";
import { communityOf, ruleBookOf } from "korvessa-collections/collections/permissions/rule-book";
import {
  documentOf,
  type RuleSpec,
  sameRule,
  customizedRule,
} from "korvessa-collections/collections/permissions/rule-spec";
import { type Bearer, subjectOf } from "korvessa-collections/collections/permissions/subject";
import { mix } from "korvessa-collections/helpers/mix";
import type Community from "korvessa-collections/models/communities/community";
import Permission from "korvessa-collections/models/permissions/permission";
import * as permissionsQueries from "korvessa-collections/query-builders/permissions";
import permissionSchema, {
  type Permission as NewPermission,
} from "korvessa-schema/models/permissions/permission";
import { _console } from "korvessa-utilities/common/console";
import { logPermissions } from "korvessa-utilities/common/logs/permissions";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { FEATURE_BY_TARGET } from "korvessa-utilities/constants/community-features";
import { PERMISSION_DENIED_ERROR } from "korvessa-utilities/constants/errors";

const NO_COMMUNITY = "Community not available for permission check";

/** What a rule's editor sends: a new rule lacks its id. */
type EditedRule = Pick<NewPermission, "communityId" | "sourceIds" | "targetIds"> &
  Partial<Pick<NewPermission, "can" | "cannot" | "when" | "onId" | "group">> &
  Readonly<{ _id?: string | undefined }>;

type NavLinkCheck = Readonly<{
  community: Community | undefined;
  source: Check["source"];
  action: Check["action"];
  /** The links by their ids, each with the roles of its page. */
  preparedNavLinkRoles: Readonly<
    Record<string, Readonly<{ roles?: Readonly<Record<string, Readonly<{ _id: string }>>> | undefined }>>
  >;
}>;

/** The rules of a community that decide a case. */
function verdictOn(
  communityId: string,
  { source, action, target, options = {} }: Omit<Check, "communityId">,
): Verdict {
  const { group, when, context } = options;
  const book = ruleBookOf(communityId);
  const subject = subjectOf(source, communityId);
  // A target given by name has no relation to anybody; a record may tell its own, such as being
  // the owner's.
  const relation = typeof target === "string" ? undefined : target.when?.(subject);
  // Counts when the caller asks for the condition and the target confirms it. If both say owner,
  // just the rules for owners decide and the unconditional ones are left out; in any other case
  // just the unconditional ones do.
  const condition = when && when === relation ? when : undefined;
  // A stored null and a missing `when` are made equal here, so both count as unconditional.
  // Without a group in the options, rules of all groups take part.
  return about(
    rulesFor(book.rules, sourceRolesOf(subject, book), action),
    targetIdsOf(target, book),
    (rule) => (!group || rule.group === group) && (rule.when ?? undefined) === condition && rule.on(context),
  );
}

/** Who may do what with what, community by community. */
class PermissionsCollection extends mix(
  stored({
    name: COLLECTIONS_NAMES.PERMISSIONS,
    schema: permissionSchema,
    record: Permission,
    associations: {
      source: COLLECTIONS_NAMES.PERMISSIONS_ROLES,
      target: COLLECTIONS_NAMES.PERMISSIONS_ROLES,
      on: COLLECTIONS_NAMES.PERMISSIONS_ROLES,
    },
  }),
  aggregatable,
  hooks,
  common,
  timestampable,
  trackRemoves(),
  redisNamespaceble,
  queryable2(permissionsQueries),
  persistable,
  removable,
  collectionEnhanceable(),
  emitEvent,
) {
  /** Whether the community's rules let somebody do something. What no rule allows is forbidden. */
  can({ communityId, source, action, target, options = {} }: Check): boolean {
    // Comes first, so that with checks off even a question without a community is allowed.
    if (areChecksOff()) return true;
    const community = communityId ? communityOf(communityId) : undefined;
    if (!community) _console.warn(NO_COMMUNITY, communityId);
    // Without an id nothing is allowed. An id whose community is not found goes on to the rules,
    // and is refused when there are none for it.
    if (!communityId || !this.hasTargetFeature({ target, community, source, action })) return false;

    const { group, when, context } = options;
    const verdict = verdictOn(communityId, { source, action, target, options });
    // The two logs tell why a question fails and do not alter the answer. Both can appear for one
    // question, when nothing allows it and something forbids it.
    if (verdict.can.length === 0)
      logPermissions("no can permission found for:", { communityId, action, target, group, when }, context);
    if (verdict.cannot.length > 0)
      logPermissions("cannot permission found for", { communityId, action, target }, verdict.cannot, context);
    return decide(verdict);
  }

  /** Whether a rule takes away what somebody may do. What no rule speaks of is not forbidden. */
  forbids({ communityId, ...check }: Check): boolean {
    // Features are not looked at, and a missing community or switched-off checks give false. So
    // false here does not mean that `can` would say yes.
    return !areChecksOff() && communityId !== undefined && verdictOn(communityId, check).cannot.length > 0;
  }

  /**
   * The message is the same whatever the reason; the reason itself goes to the logs of `can`.
   */
  canOrThrow(check: Check): void {
    if (!this.can(check)) throw new MethodError(PERMISSION_DENIED_ERROR, "You are not allowed to do this.");
  }

  /**
   * Stops at the first check that fails. An empty list passes.
   */
  canEveryOrThrow(checks: readonly Check[]): void {
    for (const check of checks) this.canOrThrow(check);
  }

  /** Whether at least one of the checks fails. */
  cannotEvery(checks: readonly Check[]): boolean {
    // False for an empty list, as no check fails there.
    return !checks.every((check) => this.can(check));
  }

  /** The same check for all links of a menu, whose pages have been looked up. */
  canForNavLinks({
    community,
    source,
    action,
    preparedNavLinkRoles,
  }: NavLinkCheck): (navLink: Readonly<{ _id: string }>) => boolean {
    if (areChecksOff()) return () => true;
    if (!community?._id) {
      _console.warn(NO_COMMUNITY, community);
      return () => false;
    }
    // Looked up once for the whole menu, so that a link costs just the comparison with its page's
    // roles. The function returned keeps this verdict: after a change of rules or roles, ask for a
    // new one.
    const book = ruleBookOf(community._id);
    const sourceRoles = sourceRolesOf(subjectOf(source, community._id), book);
    // Rules with a condition are left out, because a link is not asked how it relates to the
    // person. Features, groups and contexts play no part here either, unlike in `can`.
    const verdict = rulesFor(
      book.rules.filter(({ when }) => !when),
      sourceRoles,
      action,
    );
    return ({ _id }) => {
      // A link without prepared roles counts as a page with none, which a rule about all targets
      // can still allow.
      const { roles = {} } = preparedNavLinkRoles[_id] ?? {};
      const page: Bearer = { getRoles: () => Object.values(roles) };
      return decide(about(verdict, targetIdsOf(page, book)));
    };
  }

  /** Nobody may do anything with a feature that the community has switched off. */
  hasTargetFeature({
    target,
    community,
    source,
    action,
  }: Pick<Check, "target" | "source" | "action"> & Readonly<{ community: Community | undefined }>): boolean {
    // Records and targets outside the table depend on no feature. `Object.hasOwn` keeps inherited
    // names such as "constructor" from being taken for entries.
    if (typeof target !== "string" || !Object.hasOwn(FEATURE_BY_TARGET, target)) return true;
    const feature = FEATURE_BY_TARGET[target];
    // An unknown community passes here, since no feature can be called switched off; `can` deals
    // with that case itself.
    if (!feature || !community || community.isSomeFeatureEnabled(feature)) return true;
    const who = typeof source === "string" ? source : (source?._id ?? "a visitor");
    const why = `because feature ${feature.name} is not enabled in community ${community._id}`;
    logPermissions(`permission denied for ${who} can't ${[action].flat().join(", ")} on ${target} ${why}`);
    return false;
  }

  /**
   * The id of the rule, which is stored when it is new. What an administrator has made of it, or that they have
   * removed it, stands.
   */
  findOrCreate(rule: NewPermission): string {
    // Searching and inserting are one atomic step, so that two callers do not both insert the
    // rule. The customized form is looked for first, as its actions may no longer match the
    // default's.
    return atomic(
      () => (this.findOne(customizedRule(rule)) ?? this.findOne(sameRule(rule)))?._id ?? this.insert(rule),
    );
  }

  /** Stores a rule that names its roles; with `documentOnly` it only answers the rule. */
  createWithRoles(spec: RuleSpec, options: Readonly<{ documentOnly: true }>): NewPermission;
  createWithRoles(spec: RuleSpec, options?: Readonly<{ documentOnly?: false }>): string;
  createWithRoles(
    spec: RuleSpec,
    { documentOnly = false }: Readonly<{ documentOnly?: boolean }> = {},
  ): NewPermission | string {
    // With `documentOnly` the rule is returned before any stored one is looked for, so it carries
    // no id of an existing rule.
    return atomic(() => {
      const rule = documentOf(spec);
      return documentOnly ? rule : this.findOrCreate(rule);
    });
  }

  /** Lets a new label take part in the rules about labels like it, when its attribute is used for permissions. */
  createPermissionForLabel({
    labelId,
    communityId,
    collectionName,
  }: Readonly<{ labelId: string; communityId: string; collectionName: string }>): void {
    const upkeep = labelUpkeep(collectionName);
    const attribute = getCollection(COLLECTIONS_NAMES.LABELS).findOne(labelId)?.profileAttribute();
    // Leaves before a role is made, so labels that play no part in permissions get none. A label
    // that is not found ends here too.
    if (!upkeep || !attribute?.isUsedForPermissions) return;
    const roleId = getCollection(COLLECTIONS_NAMES.PERMISSIONS_ROLES).findOrCreate({ communityId, labelId });
    const { rules, side } = upkeep;
    // Changes all matching rules of the community: a new meeting label joins `targetIds` of the
    // meeting rules marked `autoUpdateTarget`. `$addToSet` keeps a repeated call from adding the
    // role twice.
    this.update({ ...rules, communityId }, { $addToSet: { [side]: roleId } }, { multi: true });
  }

  /** Stores what an administrator has made of a rule. Answers the new rule's id, or how many were changed. */
  updateExisting(edited: EditedRule, { markCustomized = true } = {}): string | number {
    const { _id, communityId, sourceIds, targetIds, can, cannot, when, onId, group } = edited;
    // Undefined instead of false, so that an unmarked edit leaves an earlier mark in place.
    const isCustom = markCustomized || undefined;
    if (!_id)
      return this.insert({ communityId, sourceIds, targetIds, can, cannot, when, onId, group, isCustom });
    // A rule either allows or forbids: if both lists come, `can` wins. An empty list still counts
    // as given, so `can: []` drops `cannot` as well.
    const fields = { when, onId, can, cannot: can ? undefined : cannot };
    const given = Object.entries(fields).filter(([, value]) => value);
    const absent = Object.entries(fields).filter(([, value]) => !value);
    // What was not given is removed, not kept: sending just `cannot` sets it and unsets `can`,
    // `when` and `onId`. The group is not touched on an update. The community in the selector
    // keeps an id from another community from matching, and the answer is then 0.
    return this.update(
      { _id, communityId },
      {
        $set: { sourceIds, targetIds, ...Object.fromEntries(given), ...(isCustom && { isCustom }) },
        $unset: Object.fromEntries(absent.map(([name]) => [name, ""])),
      },
    );
  }
}

/**
 * Gives `getCollection("permissions")` its type.
 */
declare module "korvessa-platform/collection/registry" {
  interface Collections {
    permissions: PermissionsCollection;
  }
}

const Permissions = builder(PermissionsCollection, COLLECTIONS_NAMES.PERMISSIONS);

export default Permissions;
