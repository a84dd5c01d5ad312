/*
 * Puts the creators for people into the order in which they run.
 */
import type { Creator } from "korvessa-collections/collections/communities/data-creators/creator";
import createPeopleAttributes from "korvessa-collections/collections/communities/data-creators/defaults/people-config/attributes";
import createPeopleLabelSets from "korvessa-collections/collections/communities/data-creators/defaults/people-config/label-sets";

/**
 * Label sets first: the attributes make a field for each set they find.
 */
export const peopleConfig: readonly Creator[] = [createPeopleLabelSets, createPeopleAttributes];
