import type { Selector } from "korvessa-platform/documents/types";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { GROUPS } from "korvessa-utilities/constants/permissions";

type Upkeep = Readonly<{
  /** The rules that new labels join. */
  rules: Selector;
  /** On which side of them. */
  side: "sourceIds" | "targetIds";
}>;

/** People's labels say who acts, others on what. */
const UPKEEP: ReadonlyMap<string, Upkeep> = new Map([
  [COLLECTIONS_NAMES.PEOPLE_PROFILES, { rules: { autoUpdateSource: true }, side: "sourceIds" }],
  [
    COLLECTIONS_NAMES.MEETINGS,
    { rules: { autoUpdateTarget: true, group: GROUPS.MEETINGS }, side: "targetIds" },
  ],
  [
    COLLECTIONS_NAMES.ORGANIZATIONS_PROFILES,
    { rules: { autoUpdateTarget: true, group: GROUPS.ORGANIZATIONS_PROFILES }, side: "targetIds" },
  ],
]);

export const labelUpkeep = (collectionName: string): Upkeep | undefined => UPKEEP.get(collectionName);
