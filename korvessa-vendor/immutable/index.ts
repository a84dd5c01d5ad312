export {
  Collection,
  List,
  Map,
  OrderedMap,
  OrderedSet,
  Range,
  Record,
  Repeat,
  Seq,
  Set,
  Stack,
  fromJS,
  is,
  isImmutable,
} from "immutable";
export type { MapOf } from "immutable";
