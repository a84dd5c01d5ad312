import type { NewDocument, WriteOptions } from "korvessa-platform/collection/collection";
import { getCollection } from "korvessa-platform/collection/registry";
import type { UpdateResult } from "korvessa-platform/collection/table";
import { atomic } from "korvessa-platform/collection/tables";
import type { Modifier, Selector } from "korvessa-platform/documents/types";
import { isServer } from "korvessa-platform/environment";
import type { Fields } from "korvessa-platform/ejson";
import type { CollectionClass } from "korvessa-collections/collections/helpers/stored";
import { changedFields } from "korvessa-collections/collections/mixins/helpers";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { SOURCE_ROLES } from "korvessa-utilities/constants/permissions";
import { isEqual, uniq } from "korvessa-vendor/lodash";

type Options = Readonly<{
  /** The built-in roles of a document. */
  namesOf: (document: Fields) => readonly string[];
  /** The fields that decide them, besides the labels. */
  fields: readonly string[];
  /** The labels that count, where they are not the document's alone. */
  labelsOf?: (document: Fields) => unknown;
}>;

/** The fields that a write sets which changes nothing itself, so that a document is looked at again. */
const STAMPS: readonly string[] = ["updatedAt", "env"];

const isText = (value: unknown): value is string => typeof value === "string";

/** The roles of the labels that a document carries, and whether one of them is there for permissions. */
function labelRolesOf({ labelsIds, communityId }: Fields, collectionName: string | null) {
  const ids = Array.isArray(labelsIds) ? labelsIds.filter(isText) : [];
  if (ids.length === 0) return { rolesIds: [], isMarked: false };
  const roles = getCollection(COLLECTIONS_NAMES.PERMISSIONS_ROLES).table;
  const rolesIds = roles.find({ selector: { labelId: { $in: ids }, communityId } }).map(({ _id }) => _id);
  if (rolesIds.length === 0) return { rolesIds, isMarked: false };
  const attributes = getCollection(COLLECTIONS_NAMES.PROFILES_ATTRIBUTES).table;
  const used = attributes.find({ selector: { communityId, collectionName, isUsedForPermissions: true } });
  const labelSetId = { $in: used.map((attribute) => attribute["labelSetId"]) };
  const isMarked =
    getCollection(COLLECTIONS_NAMES.LABELS).table.count({ selector: { _id: { $in: ids }, labelSetId } }) > 0;
  return { rolesIds, isMarked };
}

/** Whether a write may have changed who has which roles. One that only stamps a document asks to look again. */
function concernsRoles(modifier: Modifier, fields: readonly string[]): boolean {
  const changed = changedFields(modifier);
  return changed.some((name) => fields.includes(name)) || changed.every((name) => STAMPS.includes(name));
}

/**
 * Keeps the roles by which permissions know a document: its built-in ones and those of its labels. Where no label
 * is there for permissions, the document has the role of those without any. Nobody chooses the roles themselves; only
 * the collections' own repairs (`noHooks`) may set them. Listed before `hooks`, it has done its work when what
 * follows from a write asks for permissions.
 */
const permissionRoles =
  ({ namesOf, fields, labelsOf = ({ labelsIds }) => labelsIds }: Options) =>
  <Base extends CollectionClass>(base: Base) =>
    class PermissionRoles extends base {
      protected override add(document: NewDocument, options: WriteOptions): string {
        if (!isServer || (options["noHooks"] && document["rolesIds"])) return super.add(document, options);
        return atomic(() => {
          const id = super.add(document, options);
          this.#refresh([id]);
          return id;
        });
      }

      protected override write(selector: Selector, modifier: Modifier, options: WriteOptions): UpdateResult {
        const isRepair = options["noHooks"] && "rolesIds" in { ...modifier.$set, ...modifier.$setOnInsert };
        const isConcerned = concernsRoles(modifier, ["labelsIds", "rolesIds", ...fields]);
        if (!isServer || isRepair || !isConcerned) return super.write(selector, modifier, options);
        return atomic(() => {
          const found = this.table.find({ selector, limit: options.multi ? 0 : 1, fields: { _id: 1 } });
          const result = super.write(selector, modifier, options);
          this.#refresh([...found.map(({ _id }) => _id), result.insertedId ?? []].flat());
          return result;
        });
      }

      #refresh(ids: readonly string[]): void {
        for (const { _id, ...document } of this.table.find({ selector: { _id: { $in: ids } } })) {
          const rolesIds = this.#rolesOf(document);
          if (!isEqual(rolesIds, document["rolesIds"])) this.table.update({ _id }, { $set: { rolesIds } });
        }
      }

      #rolesOf(document: Fields): string[] {
        const { communityId } = document;
        if (!isText(communityId)) return [];
        const { rolesIds, isMarked } = labelRolesOf(
          { communityId, labelsIds: labelsOf(document) },
          this._name,
        );
        const names = [...namesOf(document), ...(isMarked ? [] : [SOURCE_ROLES.NO_ROLE])];
        const roles = getCollection(COLLECTIONS_NAMES.PERMISSIONS_ROLES);
        return uniq([...names.map((name) => roles.findOrCreate({ communityId, name })), ...rolesIds]);
      }
    };

export default permissionRoles;
