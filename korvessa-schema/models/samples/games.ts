/*
 * Provides one example game score with its schema and a change to it, keyed by collection name.
 */
import { gameScoreSchema } from "korvessa-schema/models/games/score";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { ID, sample, type Samples, STAMPS } from "./sample";

/**
 * The update adds a note, which the document does not have yet, and leaves points and multiplier
 * as they were.
 */
export const gamesSamples: Samples = {
  [COLLECTIONS_NAMES.GAMES_SCORES]: sample(
    gameScoreSchema,
    {
      process: "EARNED",
      activity: "JOIN_MEETING",
      points: 2997,
      multiplier: 3,
      refIds: { meetingId: ID },
      profileId: ID,
      communityId: ID,
      ...STAMPS,
    },
    { $set: { note: "Well done" } },
  ),
};
