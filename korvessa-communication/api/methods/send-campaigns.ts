/*
 * Offers administrators the methods that put campaigns on their way: from a template, as a ready
 * system message, or at once. Each method checks its caller through forAdministrators and does
 * nothing in a simulation, so only the server writes. Choosing an audience is the one longer step
 * here, and it ends in a list of user ids whichever way people were picked. The campaigns and jobs
 * themselves are made by the utilities and the scheduler.
 */
import { forAdministrators } from "korvessa-api/utils/methods/authorizable";
import { scoped } from "korvessa-api/utils/methods";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import { getCollection } from "korvessa-platform/collection/registry";
import { CampaignScheduler } from "korvessa-communication/src/campaign-scheduler";
import createSystemCampaign from "korvessa-communication/utilities/create-system-campaign";
import createUserCampaign from "korvessa-communication/utilities/create-user-campaign";
import createCampaignFromTemplateSchema from "korvessa-schema/api/communication/create-campaign-from-template";
import notificationData from "korvessa-schema/models/communication/campaign/notification-data";
import { type DocumentOf, Id, schema } from "korvessa-platform/schema/schema";
import { scopedSchema } from "korvessa-schema/types/helpers/scoped";
import { filtersCommonSchema } from "korvessa-utilities/common/schema/filters";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { MODALITY } from "korvessa-utilities/constants/communication/modality";
import { SYSTEM_CAMPAIGNS } from "korvessa-utilities/constants/communication/system-campaigns";
import { SELECTABLE_MODES } from "korvessa-utilities/constants/selectable";

const fromTemplateSchema = createCampaignFromTemplateSchema.extend(scopedSchema);
type FromTemplate = DocumentOf<typeof fromTemplateSchema>;

/** The users behind profiles of the community. */
function usersOf(communityId: string, profilesIds: readonly string[]): string[] {
  // Asking for the community as well drops ids of profiles that belong elsewhere: of one own and
  // one foreign profile, only the own user remains.
  const own = { _id: { $in: profilesIds }, communityId };
  const profiles = getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES).find(own, { fields: { personId: 1 } });
  const people = { _id: { $in: profiles.map(({ personId }) => personId) } };
  // The order is that of this search, not that of the given profiles.
  return getCollection(COLLECTIONS_NAMES.PEOPLE)
    .find(people, { fields: { userId: 1 } })
    .map(({ userId }) => userId);
}

/**
 * In total mode the search decides and both lists of chosen people are ignored. Otherwise userIds
 * goes before peopleProfilesIds, and with neither the method throws.
 */
function chooseAudience(communityId: string, chosen: FromTemplate): readonly string[] {
  // Whoever sends no mode has picked people one by one.
  const { mode = SELECTABLE_MODES.PARTIAL, excludedPeopleProfilesIds: excludeIds } = chosen;
  if (mode === SELECTABLE_MODES.TOTAL) {
    const profiles = getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES);
    // Without searchBy the search has no terms, so it finds all profiles of the community but the
    // excluded ones.
    const { searchBy } = filtersCommonSchema().parse({ searchBy: chosen.searchBy ?? [] });
    const terms = { communityId, searchBy, excludeIds };
    // The check can be left out because forAdministrators has already decided who may call the
    // method.
    const found = profiles.findBy("search", terms, { fields: { _id: 1 }, disablePermissionCheck: true });
    return usersOf(
      communityId,
      found.map(({ _id }) => _id),
    );
  }
  // An empty list counts as a choice, since [] is truthy: the campaign is made for nobody, and no
  // other source is tried.
  if (chosen.userIds) return chosen.userIds;
  if (chosen.peopleProfilesIds) return usersOf(communityId, chosen.peopleProfilesIds);
  throw new Error("No audience list available");
}

/** Sends people a message that was prepared as a template, once. */
export const createCampaignFromTemplate = new ValidatedMethod<FromTemplate, void>({
  name: "communication/createCampaignFromTemplate",
  schema: fromTemplateSchema,
  isCleaned: true,
  authorizable: forAdministrators,
  mixins: [scoped],
  run(chosen) {
    const { communityId } = this;
    // communityId comes from the scoped mixin and may be missing; then nothing is sent and no
    // error is raised.
    if (this.isSimulation || !communityId) return;
    const { campaignTemplateId } = chosen;
    createUserCampaign({
      communityId,
      campaignTemplateId,
      audienceList: chooseAudience(communityId, chosen),
    });
  },
});

const welcomeSchema = schema({ userId: Id, communityId: Id });

/** Tells somebody that they now look after the community. */
export const sendAdminWelcomeMessage = new ValidatedMethod<DocumentOf<typeof welcomeSchema>, void>({
  name: "communication/sendAdminWelcomeMessage",
  schema: welcomeSchema,
  isCleaned: true,
  authorizable: forAdministrators,
  // Takes the community from its argument, where the schema demands it, and so does without the
  // scoped mixin.
  run({ userId, communityId }) {
    if (this.isSimulation) return;
    const systemCampaignName = SYSTEM_CAMPAIGNS.SEND_ADMIN_WELCOME;
    createSystemCampaign({ communityId, systemCampaignName, audienceList: [userId] });
  },
});

const campaignSchema = schema({ campaignId: Id }).extend(scopedSchema);

/** Has a campaign sent without waiting for its time. */
export const sendCampaignNow = new ValidatedMethod<DocumentOf<typeof campaignSchema>, void>({
  name: "communication/sendCampaignNow",
  schema: campaignSchema,
  isCleaned: true,
  authorizable: forAdministrators,
  mixins: [scoped],
  // Only creates the job that carries the campaign out, so the caller gets an answer before
  // anything is sent. A campaign of another community is refused as "not-found".
  run({ campaignId }) {
    if (!this.isSimulation && this.communityId)
      CampaignScheduler.createExecutionJob(this.communityId, campaignId);
  },
});

const { EMAIL, PUSH_NOTIFICATION, NOTIFICATION } = MODALITY;

/**
 * userData is a blackbox because its keys are not known beforehand: the campaigns with links, for
 * instance, keep an entry under each user's id.
 */
const systemMessageSchema = schema({
  systemCampaignName: String,
  modalities: Array,
  "modalities.$": { type: String, allowedValues: [EMAIL, PUSH_NOTIFICATION, NOTIFICATION] },
  audienceList: Array,
  "audienceList.$": Id,
  userData: { type: Object, blackbox: true, optional: true },
  notificationData: { type: notificationData, optional: true },
});

/** Sends one of the messages that the system has ready. */
export const sendSystemMessage = new ValidatedMethod<DocumentOf<typeof systemMessageSchema>, void>({
  name: "communication/sendSystemMessage",
  schema: systemMessageSchema,
  authorizable: forAdministrators,
  mixins: [scoped],
  run(message) {
    const { communityId } = this;
    // communityId is spread last, so the one from the scope wins over anything of that name in the
    // message.
    if (!this.isSimulation && communityId) createSystemCampaign({ ...message, communityId });
  },
});
