import type { Selector } from "korvessa-platform/documents/types";
import type { WriteOptions } from "korvessa-platform/collection/collection";
import type { CollectionClass } from "korvessa-collections/collections/helpers/stored";
import { _console } from "korvessa-utilities/common/console";
import { buildNoopThrow } from "korvessa-utilities/common/noop";
import { memberOf } from "korvessa-utilities/common/operation";
import { SOURCE_ROLES, type SourceRole } from "korvessa-utilities/constants/permissions";
import { partition } from "korvessa-vendor/lodash";

/** The built-in roles that a profile gives to its person. */
export function getCustomRoleNames(profile: object): SourceRole[] {
  const membership = memberOf(profile, "membership");
  const roles: [SourceRole, unknown][] = [
    [SOURCE_ROLES.ATTENDEE, membership],
    [SOURCE_ROLES.ADMIN, memberOf(membership, "isAdmin")],
    [SOURCE_ROLES.KORVESSA_ADMIN, memberOf(membership, "isKorvessaAdmin")],
    [SOURCE_ROLES.EVENT_STAFF, memberOf(membership, "isEventStaff")],
    [SOURCE_ROLES.ORGANIZATION_STAFF, memberOf(profile, "staffOrganizationId")],
  ];
  return roles.filter(([, isHeld]) => Boolean(isHeld)).map(([name]) => name);
}

/**
 * Spares the platform's own administrators when people are removed: the selector finds the others, and a removal
 * that already waits is called off for them. The option `allowKorvessaAdminRemoval` removes them too.
 */
export function korvessaAdminRemovalSelector(
  collection: InstanceType<CollectionClass>,
  selector: Selector,
  options: WriteOptions = {},
): Selector {
  if (options["allowKorvessaAdminRemoval"]) return selector;
  const found = collection.table.find({ selector, fields: { "membership.isKorvessaAdmin": 1 } });
  const [admins, others] = partition(found, ({ membership }) => memberOf(membership, "isKorvessaAdmin")).map(
    (documents) => documents.map(({ _id }) => _id),
  );
  if (!admins?.length) return selector;
  const spared = { _id: { $in: admins } };
  collection.update(spared, { $unset: { removedAt: "" } }, { multi: true, noHooks: true }, buildNoopThrow());
  _console.error(`${collection._name} - Avoiding to remove korvessaAdmin:`, admins);
  return { _id: { $in: others } };
}
