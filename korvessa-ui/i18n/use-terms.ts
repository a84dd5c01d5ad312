import type { Collections } from "korvessa-platform/collection/registry";
import { getCollection } from "korvessa-platform/collection/registry";
import { useScope } from "korvessa-ui/hooks/use-scope";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

export type Term = Collections["terms"]["record"];

/** The wording of the interface: everybody's, and what the community has put in its place. */
export function useTerms(): Readonly<{ terms: readonly Term[] }> {
  const { communityId = null } = useScope();
  const terms = useTracker(
    () =>
      getCollection(COLLECTIONS_NAMES.TERMS)
        .find({ locale: "en", communityId: { $in: [communityId, null] } })
        .fetch(),
    [communityId],
  );
  return { terms };
}
