import { isFields } from "korvessa-platform/ejson";
import type { MethodMixin } from "korvessa-platform/methods/validated-method";
import { collectionOf, type NamedCollection } from "./collection-of";
import { exactly } from "./creatable";
import { step } from "./step";

/** Answers whether no document of the community has the values of `doc` in these fields. Nothing else runs. */
const checkAvailability = (collection: NamedCollection, keys: readonly string[] = []): MethodMixin =>
  step(({ communityId }, { doc }) => {
    if (keys.length === 0) throw new Error("checkAvailability mixin requires at least one key.");
    const given = isFields(doc) ? doc : {};
    const selector = exactly(
      keys.filter((key) => given[key]),
      given,
    );
    return (
      collectionOf(collection)
        .find({ ...selector, ...(communityId && { communityId }) })
        .count() === 0
    );
  });

export default checkAvailability;
