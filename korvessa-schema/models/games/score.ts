import { MAX_ACTIVITY_POINTS, MULTIPLIERS } from "korvessa-schema/models/games/game";
import { type DocumentOf, schema } from "korvessa-platform/schema/schema";
import { communityOwned } from "korvessa-schema/types/helpers";
import { id, text } from "korvessa-schema/types/optional";
import timestamps from "korvessa-schema/types/timestamps";
import { hasOne } from "korvessa-schema/utils/associations";
import { GAME_ACTIVITIES, GAME_POINTS_PROCESS } from "korvessa-utilities/constants/games";
import { storedValuesOf, valuesOf } from "korvessa-utilities/constants/table";

/** Points that a member has been awarded. */
export const gameScoreSchema = schema(
  {
    process: {
      ...text,
      allowedValues: valuesOf(GAME_POINTS_PROCESS),
      defaultValue: GAME_POINTS_PROCESS.EARNED,
    },
    /** With the bonus, which can multiply the most that a rule gives. */
    points: { type: Number, min: 1, max: MAX_ACTIVITY_POINTS * Math.max(...MULTIPLIERS) },
    /** The label of points that somebody gave by hand. */
    customLabel: text,
    activity: { type: String, allowedValues: storedValuesOf(GAME_ACTIVITIES) },
    awardedByPersonId: id,
    note: text,
    multiplier: { type: Number, optional: true },
    /** What the activity was about. */
    refIds: {
      type: schema({ fileId: id, meetingId: id, surveyInstanceId: id, organizationId: id }),
      optional: true,
    },
  },
  "owner",
)
  .extend(hasOne("profile"))
  .extend(communityOwned())
  .extend(timestamps);

export type GameScore = DocumentOf<typeof gameScoreSchema>;
