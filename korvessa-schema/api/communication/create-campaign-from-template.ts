import { Id, schema } from "korvessa-platform/schema/schema";
import { list } from "korvessa-schema/types/optional";

/** A campaign made of a template, and who receives it: those who are listed, or all whom the search finds. */
const createCampaignFromTemplate = schema({
  campaignTemplateId: Id,
  userIds: list,
  "userIds.$": Id,
  peopleProfilesIds: list,
  "peopleProfilesIds.$": Id,
  excludedPeopleProfilesIds: list,
  "excludedPeopleProfilesIds.$": Id,
  /** One of `SELECTABLE_MODES`. */
  mode: { type: String, optional: true },
  searchBy: list,
  "searchBy.$": { type: Object, blackbox: true },
});

export default createCampaignFromTemplate;
