/*
 * Puts the creators for meetings into the order in which they run, one after the other.
 */
import type { Creator } from "korvessa-collections/collections/communities/data-creators/creator";
import createMeetingAttributes from "korvessa-collections/collections/communities/data-creators/defaults/meetings-config/attributes";
import createMeetingLabelSets from "korvessa-collections/collections/communities/data-creators/defaults/meetings-config/label-sets";
import createSampleMeetingLabels from "korvessa-collections/collections/communities/data-creators/defaults/meetings-config/labels";
import createMeetingRoles from "korvessa-collections/collections/communities/data-creators/defaults/meetings-config/roles";

/**
 * The label sets come first because sample labels and attributes look them up; run earlier, those
 * two would find none and make no label jobs or label fields.
 */
export const meetingsConfig: readonly Creator[] = [
  createMeetingLabelSets,
  createSampleMeetingLabels,
  createMeetingRoles,
  createMeetingAttributes,
];
