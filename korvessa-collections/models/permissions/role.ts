import { getCollection } from "korvessa-platform/collection/registry";
import type Label from "korvessa-collections/models/labels/label";
import type LabelSet from "korvessa-collections/models/labels/label-set";
import { recordOf } from "korvessa-collections/models/record";
import roleSchema from "korvessa-schema/models/permissions/role";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { ON_ROLES, SOURCE_ROLES, TARGET_ROLES } from "korvessa-utilities/constants/permissions";
import { valuesOf } from "korvessa-utilities/constants/table";

const isOneOf = (names: readonly string[] | undefined, name: string | undefined): boolean =>
  name !== undefined && Boolean(names?.includes(name));

/** A name by which permissions speak of people or things: a built-in one, or that of all who carry a label. */
export default class PermissionRole extends recordOf(roleSchema.omit("label")) {
  getLabel(): Label | undefined {
    return this.labelId ? getCollection(COLLECTIONS_NAMES.LABELS).findOne(this.labelId) : undefined;
  }

  label(): Label | undefined {
    return this.getLabel();
  }

  getLabelSet(): LabelSet | undefined {
    return this.getLabel()?.getLabelSet();
  }

  labelSet(): LabelSet | undefined {
    return this.getLabelSet();
  }

  hasLabel(): boolean {
    return Boolean(this.labelId);
  }

  nameOrLabel(fallback = "unknown"): string {
    return this.name || this.getLabel()?.name || fallback;
  }

  labelColor(): string | undefined {
    return this.getLabel()?.color;
  }

  /** Whether rules can be about what those in the role do. */
  sourceRole(): boolean {
    return this.hasLabel()
      ? this.getLabel()?.collectionName === COLLECTIONS_NAMES.PEOPLE_PROFILES
      : isOneOf(valuesOf(SOURCE_ROLES), this.name);
  }

  /** Whether rules can be about what is done to those in the role. Pages take any role. */
  targetRole(collectionName?: string): boolean {
    if (collectionName === COLLECTIONS_NAMES.PAGES) return true;
    return this.hasLabel()
      ? !collectionName || this.getLabel()?.collectionName === collectionName
      : isOneOf(valuesOf(TARGET_ROLES), this.name);
  }

  /** Whether rules can be limited to what carries the role. */
  onRole(collectionName: string): boolean {
    return (
      this.hasLabel() ||
      isOneOf(Object.entries(ON_ROLES).find(([name]) => name === collectionName)?.[1], this.name)
    );
  }
}
