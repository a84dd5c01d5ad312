/*
 * Adds the event's own fields to the profiles of people and organisations and to meetings, and
 * puts one of them on the meeting pages. The two functions meet in the name bringAlong:
 * writeOwnFields stores that attribute, and showOwnFields looks it up to get its id, so the first
 * has to run before the second.
 */
import { createAttributes } from "korvessa-collections/collections/communities/data-creators/attributes";
import type { NewAttribute } from "korvessa-collections/collections/communities/data-creators/attributes";
import { getCollection } from "korvessa-platform/collection/registry";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import WIDGETS from "korvessa-utilities/constants/widgets";

const { MEETINGS, ORGANIZATIONS_PROFILES, PEOPLE_PROFILES, PROFILES_ATTRIBUTES, WIDGET_CONFIGS } =
  COLLECTIONS_NAMES;

/**
 * Spread first into each field below, so a field can still override one of these settings.
 */
const asked: NewAttribute = { group: "Harbour City Forum", optional: true, isEditable: true };

/** What the event asks beyond what every event does. With those the members have fields of all types. */
const FIELDS: Readonly<Record<string, readonly NewAttribute[]>> = {
  [PEOPLE_PROFILES]: [
    { ...asked, name: "yearsInCities", label: "Years in the field", type: "Number", isSortable: true },
    {
      ...asked,
      name: "isMentor",
      label: "Happy to advise beginners",
      type: "Boolean",
      isFilterable: true,
    },
    {
      ...asked,
      name: "currentProject",
      label: "What I am working on",
      type: "RichText",
      helpText: "A few sentences, with links if you like.",
    },
    {
      ...asked,
      name: "harbourSkills",
      label: "How well I know harbours",
      type: "Rating",
      ratingCount: 5,
      ratingIconType: "fa-anchor",
      ratingAllowHalfValue: true,
    },
  ],
  [ORGANIZATIONS_PROFILES]: [
    { ...asked, name: "foundedIn", label: "Founded in", type: "Number" },
    { ...asked, name: "brochures", label: "Read more", type: "Links", targetBlank: true },
  ],
  [MEETINGS]: [
    { ...asked, name: "bringAlong", label: "Please bring", type: "String", isUsedForPrivateItems: true },
  ],
};

export function writeOwnFields(communityId: string): void {
  // Positions start at 50 again for each collection: the four fields of people get 50 to 53, the
  // two of organisations 50 and 51, the one of meetings 50. Moving a field within its list
  // therefore moves its position.
  for (const [collectionName, fields] of Object.entries(FIELDS))
    createAttributes(
      fields.map((field, index) => ({ ...field, position: 50 + index })),
      { communityId, collectionName },
    );
}

/** Shows on the pages of meetings what an invitation asks for. */
export function showOwnFields(communityId: string): void {
  const selector = { communityId, collectionName: MEETINGS, name: "bringAlong" };
  // Undefined if the attribute has not been written yet; the update below runs all the same.
  const attributeId = getCollection(PROFILES_ATTRIBUTES).findOne(selector)?._id;
  getCollection(WIDGET_CONFIGS).update(
    { communityId, widgetType: WIDGETS.MEETING_DETAILS },
    { $set: { attributeId } },
    { multi: true },
  );
}
