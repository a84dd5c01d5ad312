/*
 * Holds the fallback picture of an organization and the choices for sizing gallery tiles and
 * sorting groups. Each choice pairs a fixed identifier with the name that people read.
 */
import { table } from "./table";

export const DEFAULT_ORGANIZATION_IMAGE_URL =
  "/packages/korvessa-styles/images/organizations-profile-default.png";

/** Tile sizes of organization galleries. */
export const DEFAULT_GROUP_OPTIONS = table({
  EXTRA_LARGE: { key: "EXTRA_LARGE", name: "Extra Large Tiles", className: "m-extra-large" },
  LARGE: { key: "LARGE", name: "Large Tiles", className: "m-large" },
  STANDARD: { key: "STANDARD", name: "Standard", className: "m-standard" },
});

/**
 * Each value repeats its entry's key, so the value alone finds the entry.
 */
export const GROUP_SORT_TYPES = table({
  ALPHABETICALLY: { value: "ALPHABETICALLY", name: "Alphabetically" },
  BY_TYPE: { value: "BY_TYPE", name: 'By "Type" label' },
});
