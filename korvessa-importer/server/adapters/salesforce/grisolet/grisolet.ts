/*
 * Fetches planned and running campaigns as events, and for one campaign its tickets as people, its
 * talks with their speakers, and its opportunities as organizations. In each table the keys are
 * columns and the values are field paths, which also fill the select list, so query and rows stay
 * in step. The agenda joins two queries in memory, while the others need only one.
 */
import { fetched } from "korvessa-importer/server/adapters/common/data-fetcher";
import { ask, data, dataBy, events, rowsOf } from "korvessa-importer/server/adapters/salesforce/tenant";
import { groupBy } from "korvessa-vendor/lodash";

export const getGrisoletEvents = events(
  () => "SELECT Id, Name, Status FROM Campaign WHERE Status IN ('Planned', 'In Progress')",
);

/**
 * `eventExternalId` is the contact's id and not the ticket's, so two tickets of one contact give
 * two rows with the same value.
 */
const PEOPLE = {
  eventExternalId: "Contact__c",
  firstName: "Attendee_First_Name__c",
  lastName: "Attendee_Last_Name__c",
  accountName: "Account_Name__c",
  attendingMay30th: "Attending_May_30th__c",
  attendingMay31th: "Attending_May_31st__c",
  city: "City__c",
  email: "Email__c",
  phone: "Phone__c",
  stateProvince: "State_Province__c",
  title: "Title__c",
  vip: "VIP__c",
  zipPostalCode: "Zip_Postal_Code__c",
  // Mappings of stored feeds name the column so.
  coutry: "Country__c",
} as const;

/**
 * The account and the campaign are fetched besides the table's fields, but no column is made of
 * them.
 */
export const getGrisoletPeople = data(
  {
    from: "Ticket__c",
    select: ["Account__c", "Campaign__c", ...Object.values(PEOPLE)],
    where: "Campaign__c = '{{ eventId }}'",
    isFiltered: false,
  },
  rowsOf(PEOPLE),
);

/**
 * `speakerEventExternalId` is the one speaker named on the talk itself. The agenda adds
 * `speakerEventExternalIds`, which comes from the records that link talks to speakers.
 */
const TALKS = {
  id: "Id",
  category: "Category__c",
  speakerEventExternalId: "Speaker__c",
  startsAt: "Start_Date_Time__c",
  endsAt: "End_Date_Time__c",
  room: "Room__c",
  sessionAbstract: "Session_Abstract__c",
  activityTrack: "Activity_Track__c",
  sessionTitle: "Session_Title__c",
  sessionVideo: "Session_Video__c",
  status: "Status__c",
  talkName: "Name",
  talkType: "Talk_Type__c",
} as const;

/** Talks, each with all who speak there. */
export const getGrisoletAgenda = dataBy(async (feed) => {
  // Neither query needs the other's answer, so they run at the same time. If one fails, the whole
  // agenda fails, and no talks come back without their speakers.
  const [talks, speakers] = await Promise.all([
    ask(
      feed,
      {
        from: "Talk__c",
        select: ["Campaign__c", ...Object.values(TALKS)],
        where: "Campaign__c = '{{ eventId }}'",
        isFiltered: false,
      },
      rowsOf(TALKS),
    ),
    ask(feed, {
      from: "Talk_Speaker__c",
      select: ["Talk__c", "Speaker__c"],
      where: "Talk__c IN (SELECT Id FROM Talk__c WHERE Campaign__c = '{{ eventId }}')",
      isFiltered: false,
    }),
  ]);
  // Links of talk T1 to speakers S1 and S2 give T1 the list [S1, S2]. A talk without links gets an
  // empty list. The join needs `id` among the columns of talks.
  const byTalk = groupBy(speakers.jsonArray, "Talk__c");
  return fetched(
    talks.jsonArray.map((talk) => ({
      ...talk,
      speakerEventExternalIds: (byTalk[String(talk["id"])] ?? []).map(({ Speaker__c }) => Speaker__c),
    })),
    { talksRawData: talks.rawData, speakersRawData: speakers.rawData },
  );
});

/**
 * `externalId` belongs to the opportunity and `accountId` to the account behind it, so two
 * opportunities of one account give two rows that share an `accountId`.
 */
const ORGANIZATIONS = {
  externalId: "Id",
  accountId: "Account.Id",
  name: "Account.Name",
  website: "Account.Website",
  description: "Account.Description",
  logoUrl: "Account.Logo_URL__c",
  facebookLink: "Account.Facebook_Link__c",
  twitterLink: "Account.Twitter_Link__c",
  linkedinLink: "Account.Linkedin_Link__c",
  opportunityTier: "Opportunity_Tier__c",
  video1: "Video_1__c",
  video2: "Video_2__c",
  video3: "Video_3__c",
  video4: "Video_4__c",
  contentResource1: "Content_Resource_1__c",
  contentResource2: "Content_Resource_2__c",
  contentResource3: "Content_Resource_3__c",
} as const;

export const getGrisoletOrganizations = data(
  {
    from: "Opportunity",
    select: Object.values(ORGANIZATIONS),
    where: "CampaignId = '{{ eventId }}'",
    orderBy: "Id",
    isFiltered: false,
  },
  rowsOf(ORGANIZATIONS),
);
