import type { CreatorsByType } from "korvessa-collections/collections/communities/data-creators/creator";

/** What a community takes over from another event, by kind. */
export const eventCreatorsByType: CreatorsByType = {};
