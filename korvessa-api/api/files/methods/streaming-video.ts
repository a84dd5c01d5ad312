/*
 * Keeps the scheduled stream of a meeting's video in line with its livestream flag, for creating
 * and updating alike. It acts after the inner steps have saved the file, and hands on their answer
 * unchanged.
 */
import { step } from "korvessa-api/utils/methods/step";
import { getCollection } from "korvessa-platform/collection/registry";
import {
  disableScheduledStream,
  prepareScheduledStream,
} from "korvessa-collections/helpers/scheduled-stream";
import { memberOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { COMMUNITY_FEATURES } from "korvessa-utilities/constants/community-features";

/** A video for which somebody switches this on or off plays by itself when its meeting begins, or no longer does. */
export const streamingVideo = step((call, argument, next) => {
  // Saving comes first because the file is read back below, and because creating answers the new
  // id.
  const answer = next?.(argument);
  const { selector, doc, changes } = argument;
  // Creating brings `doc`, updating brings `changes`.
  const isWanted = memberOf(doc ?? changes, "isLivestreamEnabled");
  // A flag that is not mentioned is undefined, and leaves the stream as it is.
  if (call.isSimulation || typeof isWanted !== "boolean") return answer;
  const { communityId } = call;
  // A string answer is the id of a new file; an update answers a number, so the selector names the
  // file.
  const file = getCollection(COLLECTIONS_NAMES.FILES).findOne({
    _id: typeof answer === "string" ? answer : memberOf(selector, "_id"),
    communityId,
  });
  const community = getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne(communityId);
  if (!file?._meetingId || !file.isVideo()) return answer;
  // Switching on needs the community's feature; switching off needs only an existing stream.
  if (isWanted && community?.isSomeFeatureEnabled(COMMUNITY_FEATURES.AUTOPLAY)) prepareScheduledStream(file);
  else if (!isWanted && file.livestream) disableScheduledStream(file);
  return answer;
});
