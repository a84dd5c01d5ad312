import { type Collections, getCollection } from "korvessa-platform/collection/registry";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { COMMUNITY_FEATURES, type CommunityFeature } from "korvessa-utilities/constants/community-features";
import type { LeadType } from "korvessa-utilities/constants/leads";
import { COMPARATOR_OPERATOR } from "korvessa-utilities/constants/list-filter";
import { isCordova } from "korvessa-utilities/lib/cordova/cordova";
import { RegEx } from "korvessa-vendor/simpl-schema/patterns";

/** How long a fast check-in shows its message before the scanner opens again, in milliseconds. */
export const CHECK_IN_SCAN_WAIT_TIME = 2000;
/** How long the scanner page is shown before it opens the camera by itself, in milliseconds. */
export const SCANNER_AUTOMATIC_OPEN_DELAY = 500;

export type ScannerCommunity = Readonly<{
  _id: string;
  accountId: string;
  isAgendaCheckInEnabled?: boolean | null;
  isEventCheckInEnabled?: boolean | null;
  isSomeFeatureEnabled(feature: CommunityFeature): boolean;
}>;

export type ScannerPerson = Readonly<{
  membership?: Readonly<{
    isAdmin?: boolean | null;
    isKorvessaAdmin?: boolean | null;
    isEventStaff?: boolean | null;
  }> | null;
}>;

export type ScannerOrganization = Readonly<{ enabledForLeadRetrieval?: boolean | null }>;

type Maybe<Value> = Value | null | undefined;

/**
 * The phone app reads codes with its camera. In a browser people type what a code says, and scanners that are plugged in do
 * so by themselves.
 */
export const isScannerAvailable = (): boolean => isCordova() || typeof globalThis.prompt === "function";

const isEventStaff = (person: Maybe<ScannerPerson>): boolean =>
  Boolean(
    person?.membership?.isEventStaff || person?.membership?.isAdmin || person?.membership?.isKorvessaAdmin,
  );

/** Only those who work for the event check people in to its meetings. */
export const isScannerNotAllowedForEventStaffCheckIn = (
  community: Maybe<ScannerCommunity>,
  person: Maybe<ScannerPerson>,
): boolean => !community || !isEventStaff(person);

export const isAllowedToCreateEventCheckIn = ({
  community,
  personProfile,
}: Readonly<{ community: Maybe<ScannerCommunity>; personProfile: Maybe<ScannerPerson> }>): boolean =>
  Boolean(community?.isEventCheckInEnabled) && isEventStaff(personProfile);

export const isScannerNotAllowedForCheckIn = (
  community: Maybe<ScannerCommunity>,
  personProfile: Maybe<ScannerPerson>,
): boolean =>
  isScannerNotAllowedForEventStaffCheckIn(community, personProfile) ||
  !(community?.isAgendaCheckInEnabled || community?.isEventCheckInEnabled);

export const isLeadRetrievalNotAvaiableForOrganization = (
  community: Maybe<ScannerCommunity>,
  organizationProfile: Maybe<ScannerOrganization>,
): boolean =>
  !community?.isSomeFeatureEnabled(COMMUNITY_FEATURES.LEAD_RETRIEVAL) ||
  !organizationProfile?.enabledForLeadRetrieval;

/** An organization scans badges when it may have leads at all. */
export const isScannerNotAllowedForLeadRetrieval = isLeadRetrievalNotAvaiableForOrganization;

/** Members of an event can leave their card with any organization that shows itself there. */
export const isRequestInformationNotAvailable = ({
  community,
  organizationProfile,
  peopleProfile,
}: Readonly<{
  community: Maybe<ScannerCommunity>;
  organizationProfile: Maybe<ScannerOrganization>;
  peopleProfile: Maybe<ScannerPerson>;
}>): boolean =>
  !organizationProfile ||
  !peopleProfile ||
  !community?.isSomeFeatureEnabled(COMMUNITY_FEATURES.LEAD_RETRIEVAL);

/**
 * Whether somebody both scans leads for an organization and checks people in to the event, so that only the
 * scanner's address can say which of the two a scan is.
 */
export const isSuperStaff = ({
  personProfile,
  community,
  organizationProfile,
}: Readonly<{
  personProfile: Maybe<ScannerPerson>;
  community: Maybe<ScannerCommunity>;
  organizationProfile: Maybe<ScannerOrganization>;
}>): boolean =>
  isAllowedToCreateEventCheckIn({ community, personProfile }) &&
  !isScannerNotAllowedForLeadRetrieval(community, organizationProfile);

/** The search terms that select leads of a type. */
export const getSearchByLeadType = (leadType: LeadType) => [
  { field: "type", value: leadType, comparator: COMPARATOR_OPERATOR.EQUALS },
];

export type ScannedData = Readonly<{
  isSuccess: boolean;
  person?: Collections["people"]["record"] | undefined;
  organization?: Collections["organizations"]["record"] | undefined;
  surveyInstance?: Collections["surveys-instances"]["record"] | undefined;
}>;

function isInCommunity(collectionName: string, selector: Readonly<Record<string, string>>): boolean {
  return getCollection(collectionName).findOne(selector, { fields: { _id: 1 } }) !== undefined;
}

/**
 * What a scanned code stands for in a community: a person, an organization, a survey, or with none of these the
 * event or one of its meetings. Codes hold the id of what they stand for; how other badges name a person is known
 * to the collection of people. What is not part of the community is no success.
 */
export function getEntityDataByQrCode(decoded: unknown, community: Maybe<ScannerCommunity>): ScannedData {
  if (typeof decoded !== "string" || decoded === "" || !community) return { isSuccess: false };
  const communityId = community._id;

  const found = getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES).getDataByQrCode(decoded, community);
  if (found.isSuccess) return { isSuccess: true, person: found.person };
  if (!RegEx.Id.test(decoded)) return { isSuccess: false };

  if (isInCommunity(COLLECTIONS_NAMES.ORGANIZATIONS_PROFILES, { organizationId: decoded, communityId })) {
    const organization = getCollection(COLLECTIONS_NAMES.ORGANIZATIONS).findOne(decoded);
    return { isSuccess: organization !== undefined, organization };
  }
  const surveyInstance = getCollection(COLLECTIONS_NAMES.SURVEYS_INSTANCES).findOne({
    _id: decoded,
    communityId,
  });
  if (surveyInstance) return { isSuccess: true, surveyInstance };

  const isEvent = decoded === communityId;
  return { isSuccess: isEvent || isInCommunity(COLLECTIONS_NAMES.MEETINGS, { _id: decoded, communityId }) };
}
