export {
  Aggregator,
  Context,
  ProcessingMode,
  Query,
  aggregate,
  find,
  update,
  updateMany,
  updateOne,
} from "mingo";
export type { Cursor } from "mingo/cursor";
export type { AnyObject, Criteria, Options, Predicate, Projection } from "mingo/types";
export type { Modifier, UpdateConfig, UpdateResult } from "mingo/updater";
