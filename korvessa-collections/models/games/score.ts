import { collectedRecordOf } from "korvessa-collections/models/record";
import { gameScoreSchema } from "korvessa-schema/models/games/score";

/** Points that a member has got for something. */
export default class GameScoreModel extends collectedRecordOf(gameScoreSchema) {}
