/*
 * Sets up the shared current-community container for time slot sets, with startOfDay and endOfDay
 * as the props that narrow it to a day.
 */
import byCurrentCommunityData from "korvessa-ui/containers/helpers/by-current-community-data";
import { propNameOr } from "korvessa-ui/containers/helpers/container";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/**
 * A caller that leaves out propName gets the sets as timeSlotSets.
 */
type Options<Prop> = Readonly<{ propName?: Prop; noSubscribe?: boolean }>;

/** Brings the times for private meetings, of one day or of all. */
export const timeSlotSetsOfCommunity = <const Prop extends string = "timeSlotSets">({
  propName,
  noSubscribe,
}: Options<Prop> = {}) =>
  byCurrentCommunityData({
    collection: COLLECTIONS_NAMES.MEETINGS_TIME_SLOT_SETS,
    propName: propNameOr(propName, "timeSlotSets"),
    publicationName: "meetings/timeSlotSets#byCurrentCommunity",
    shouldBlock: true,
    filterProps: ["startOfDay", "endOfDay"],
    noSubscribe,
  });
