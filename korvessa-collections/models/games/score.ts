import { getCollection } from "korvessa-platform/collection/registry";
import type Profile from "korvessa-collections/models/people/profile";
import { collectedRecordOf } from "korvessa-collections/models/record";
import { gameScoreSchema } from "korvessa-schema/models/games/score";
import { getScoreActivityLabelForCommunity } from "korvessa-utilities/common/game";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** Points that a member has got for something. */
export default class GameScoreModel extends collectedRecordOf(gameScoreSchema.omit("profile")) {
  profile(): Profile | undefined {
    const { profileId: _id, communityId } = this;
    return getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES).findOne({ _id, communityId });
  }

  /** What the points are for, in the community's words. */
  getActivityLabel(): string {
    return getScoreActivityLabelForCommunity(this);
  }
}
