import type { Collections } from "korvessa-platform/collection/registry";
import { getCollection } from "korvessa-platform/collection/registry";
import { useScope } from "korvessa-ui/hooks/use-scope";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

export type Term = Collections["terms"]["record"];

/** The wording of the interface: everybody's, and what the community has put in its place. */
export const findTerms = (communityId: string | null): readonly Term[] =>
  getCollection(COLLECTIONS_NAMES.TERMS)
    .find({ locale: "en", communityId: { $in: [communityId, null] } })
    .fetch();

/** The same, as it is now. */
export function useTerms(): Readonly<{ terms: readonly Term[] }> {
  const { communityId = null } = useScope();
  return { terms: useTracker(() => findTerms(communityId), [communityId]) };
}
