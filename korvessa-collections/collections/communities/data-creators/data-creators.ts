import { MethodError } from "korvessa-platform/errors";
import type {
  Creator,
  CreatorContext,
} from "korvessa-collections/collections/communities/data-creators/creator";
import { ALL_DATA_CREATOR_TYPES } from "korvessa-collections/collections/communities/data-creators/data-creator-types";
import { defaultCreatorsByType } from "korvessa-collections/collections/communities/data-creators/defaults/defaults";
import { eventCreatorsByType } from "korvessa-collections/collections/communities/data-creators/event/event";
import type Community from "korvessa-collections/models/communities/community";
import { timed } from "korvessa-utilities/common/timed";
import { NOT_ALLOWED_ERROR, NOT_FOUND_ERROR } from "korvessa-utilities/constants/errors";

type Entry = Creator | readonly Creator[];

type Choice = Readonly<{
  sampleData?: boolean | undefined;
  /** The kinds that come from another event. */
  typesToCopyFromPrevEvent?: readonly string[];
}>;

const isList = (entry: Entry): entry is readonly Creator[] => Array.isArray(entry);

/** Who makes the first data of a community, in their order. A kind without a creator is left out. */
export const getDataCreators = ({ sampleData = true, typesToCopyFromPrevEvent = [] }: Choice = {}): Entry[] =>
  ALL_DATA_CREATOR_TYPES.filter((type) => sampleData || !type.sampleData).flatMap(({ value }) => {
    const isCopied = typesToCopyFromPrevEvent.includes(value);
    const entry = (isCopied ? eventCreatorsByType : defaultCreatorsByType)[value];
    if (!entry) return [];
    return [isList(entry) ? entry.map((creator) => timed(value, creator)) : timed(value, entry)];
  });

/** Runs the creators one after the other; what one answers, all later ones know. The first failure ends it. */
export function createDefaults(creators: readonly Entry[], given: CreatorContext): void {
  creators.flat().reduce((context, create) => ({ ...context, ...create(context) }), given);
}

/** Refuses before anything is written what cannot be taken over: without an event to take it from, or at all. */
export function requireCopiers(types: readonly string[], baseCommunity: Community | undefined): void {
  for (const { value, name, selectableByEvent } of ALL_DATA_CREATOR_TYPES) {
    if (!selectableByEvent || !types.includes(value)) continue;
    if (!baseCommunity) throw new MethodError(NOT_FOUND_ERROR, `There is no event to copy "${name}" from`);
    if (!eventCreatorsByType[value]) throw new MethodError(NOT_ALLOWED_ERROR, `"${name}" cannot be copied`);
  }
}
