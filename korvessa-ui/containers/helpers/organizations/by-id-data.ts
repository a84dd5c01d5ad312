/*
 * Makes a container that loads one organisation by its id and adds two further props worked out
 * from the record found. The settings and the id finder go to byIdData; when that hands an
 * organisation to moreResults, the profile is looked up by the organisation's id, and the place by
 * the profile's locationId. No subscription is opened here for these two: they are read from their
 * collections as they stand.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import byIdData from "korvessa-ui/containers/helpers/by-id-data";
import type { ByIdDataMaker } from "korvessa-ui/containers/helpers/by-id-data";
import type { FromProps, RecordIn, RouteProps } from "korvessa-ui/containers/helpers/container";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const { ORGANIZATIONS, ORGANIZATIONS_PROFILES, RESOURCES_LOCATIONS } = COLLECTIONS_NAMES;

type Id = string | null | undefined;
type Ids = RouteProps &
  Readonly<{
    organizationId?: Id;
    params?: Readonly<Record<string, Id>> | null | undefined;
    staffOrganizationId?: Id;
    resourceId?: Id;
  }>;

type Options<Prop, Needed> = Readonly<{
  /** The property that gets the organisation's profile. */
  profilePropName?: Prop;
  shouldBlock?: boolean;
  warnNoId?: boolean;
  idPropFilter?: FromProps<Needed, unknown>;
  /** Whether the profile and its place come too. */
  loadMoreResults?: boolean;
}>;

type Added<Prop extends string> = Readonly<
  { organization?: RecordIn<typeof ORGANIZATIONS> | undefined } & {
    [Name in Prop]?: RecordIn<typeof ORGANIZATIONS_PROFILES> | undefined;
  } & { location?: RecordIn<typeof RESOURCES_LOCATIONS> | null | undefined }
>;

/**
 * Takes the first id that is not empty, since || passes over "" as well as null and undefined.
 * With organizationId "" and a route id "a" the answer is "a"; resourceId counts only when all the
 * others are empty.
 */
const findId = ({ organizationId, routeParams, params, staffOrganizationId, resourceId }: Ids): Id =>
  organizationId ||
  routeParams?.["organizationId"] ||
  params?.["organizationId"] ||
  staffOrganizationId ||
  resourceId;

/** Brings an organisation with its profile and its place. */
export function withOrganization<const Prop extends string = "profile", Needed extends object = Ids>(
  options?: Options<Prop, Needed>,
): ByIdDataMaker<Added<Prop>, Needed>;
export function withOrganization({
  profilePropName = "profile",
  shouldBlock = true,
  warnNoId = true,
  idPropFilter = findId,
  loadMoreResults = true,
}: Options<string, Ids> = {}) {
  return byIdData({
    collection: ORGANIZATIONS,
    propName: "organization",
    publicationName: "organizations/organizations#byId",
    shouldBlock,
    warnNoId,
    idPropFilter,
    propsToWatch: ["organizationId", "params", "staffOrganizationId", "resourceId"],
    // Without an organisation, or with loadMoreResults false, neither prop is added, not even as
    // undefined.
    moreResults: (organization) => {
      if (!loadMoreResults || !organization) return {};
      const profile = getCollection(ORGANIZATIONS_PROFILES).findOne({ organizationId: organization._id });
      const locationId = profile?.locationId;
      // The place is null when there is no profile or the profile names no place.
      return {
        [profilePropName]: profile,
        location: locationId ? getCollection(RESOURCES_LOCATIONS).findOne(locationId) : null,
      };
    },
  });
}
