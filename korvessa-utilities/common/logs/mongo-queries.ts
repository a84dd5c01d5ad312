/*
 * Settings name the channel `mongoQueries`, but its lines begin with `[query]`.
 */
import { debugTo } from "./helpers";

export const logMongoQueries = debugTo("mongoQueries", "[query]");
