export { FORUM_NAMESPACE } from "korvessa-utilities/param-builders/namespace-builder";

/** Where a community's clients hear that something new is there. */
export const NEW_CHANGE_NAMESPACE = (communityId: string): string => `communityId::${communityId}:new_change`;
