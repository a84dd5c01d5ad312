/*
 * Describes the preset pages by type. The texts of the type table are also the keys of the
 * configuration, so a page's type leads straight to its route and roles.
 */
import { COLLECTIONS_NAMES } from "./collections-names";
import { type LabelRole, TARGET_LABEL_ROLES, TARGET_ROLES, type TargetRole } from "./permissions";
import { table, type ValueOf } from "./table";

/**
 * A text changed here must change as a key of CONFIGS too; the Record type there makes the
 * compiler report a missing entry.
 */
export const PRESET_PAGES_TYPES = table({
  HOME_EVENT_APP: "Home App",
  HOME_WEBSITE: "Home WebSite",
  SPEAKERS: "Speakers",
  EXHIBITORS: "Exhibitors",
});
export type PresetPageType = ValueOf<typeof PRESET_PAGES_TYPES>;

/**
 * A role is either a plain target text or a label object, so readers of the list must handle both
 * forms.
 */
export type PresetPageConfig = Readonly<{ route: string; roles: readonly (TargetRole | LabelRole)[] }>;

/** Where a preset page is reached, and the roles for which it is a target of permissions. */
export const CONFIGS: Readonly<Record<PresetPageType, PresetPageConfig>> = table({
  "Home App": { route: "/", roles: [TARGET_ROLES.HOME] },
  "Home WebSite": { route: "/", roles: [TARGET_ROLES.HOME] },
  Speakers: {
    route: "/speakers",
    roles: [
      TARGET_ROLES.PAGE,
      { labelName: TARGET_LABEL_ROLES.SPEAKER, collectionName: COLLECTIONS_NAMES.PEOPLE_PROFILES },
    ],
  },
  Exhibitors: {
    route: "/exhibitors",
    roles: [
      {
        labelName: TARGET_LABEL_ROLES.EXHIBITOR,
        collectionName: COLLECTIONS_NAMES.ORGANIZATIONS_PROFILES,
      },
    ],
  },
});
