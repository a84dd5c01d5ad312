/*
 * Makes a list of messages that already points at a forum. The forum is looked up while the widget
 * is being built, so it must be stored before that, or `forumId` becomes null.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { MessagesList as DefaultMessagesList } from "korvessa-collections/obj-factories/widget-configs/defaults/plain";
import { sampleOf } from "korvessa-collections/obj-factories/widget-configs/samples/widget-configs";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { FORUM_TYPES } from "korvessa-utilities/constants/messages";

/**
 * The keys are typed as unknown so that whatever the option holds can be looked up;
 * "not-specified" has no entry.
 */
const FORUMS = new Map<unknown, Readonly<{ isPrivate: boolean; type: string }>>([
  ["inbox", { isPrivate: true, type: FORUM_TYPES.INBOX }],
  ["public-forum", { isPrivate: false, type: FORUM_TYPES.GENERAL }],
]);

/** Shows the forum of its community that the option `forumName` says: "inbox", "public-forum", or none. */
export const MessagesList = sampleOf(DefaultMessagesList)
  .option("forumName", "not-specified")
  .attr("forumId", ["communityId", "forumName"], (communityId: unknown, forumName: unknown) => {
    const forum = FORUMS.get(forumName);
    const forums = getCollection(COLLECTIONS_NAMES.MESSAGES_FORUMS);
    // An unknown name skips the search, and both that and a forum that is not found end as null.
    return (forum && forums.findOne({ ...forum, communityId })?._id) ?? null;
  });
