/*
 * Brings the head of a person's page its data and chooses what stands there when the person is
 * gone. The chain takes an organisation from the route, the viewer and the location from the
 * store, then the attributes and the profile. Without a profile it ends in `PersonNotThere`. Only
 * behind that branch does `withPerson` turn the profile into the props that `PersonHeader` shows.
 */
import { PersonHeader, PersonNotThere } from "korvessa-ui/components/people/person-header";
import type { SubjectHeaderProps } from "korvessa-ui/components/widgets/page-header/subject-headers";
import { communityAware } from "korvessa-ui/composers/community-aware";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import { withReduxConnect } from "korvessa-ui/composers/with-redux-connect";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { withOrganization } from "korvessa-ui/containers/helpers/organizations";
import profileByPersonId from "korvessa-ui/containers/helpers/people/profiles/by-person-id";
import attributesData from "korvessa-ui/containers/helpers/profiles/attributes/attributes-labels-labelsets-by-collection-name";
import type { AttributesWithLabels } from "korvessa-ui/containers/helpers/profiles/attributes/attributes-labels-labelsets-by-collection-name";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import type { StoreState } from "korvessa-ui/store-state";
import { adds, compose } from "korvessa-ui/util/compose/composer";
import type { Composer } from "korvessa-ui/util/compose/composer";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { branch, renderComponent } from "korvessa-vendor/composers";
import { keyBy } from "korvessa-vendor/lodash";

/**
 * `profile` is required here, since `withPerson` reads its fields unchecked; the step therefore
 * has to stay below `exceptWhoHasLeft`. There is a `photoUrl` only if the picture has an address
 * of its own. Of several attributes with the same `labelSetId`, `keyBy` keeps the last.
 */
type Found = SubjectHeaderProps &
  AttributesWithLabels &
  Readonly<{ profile: RecordIn<"people-profiles">; viewerId: string | null | undefined }>;

/** What the head says of the person whom the page is about. */
const withPerson = adds("withPerson", ({ profile, page, viewerId, attributes }: Found) => ({
  ...{ firstName: profile.firstName, lastName: profile.lastName, credentials: profile.credentials },
  ...{ title: profile.title, companyName: profile.companyName },
  photoUrl: profile.picture?.url ? profile.photoUrl() : undefined,
  profile,
  labels: useTracker(() => profile.getLabels(), [profile]),
  attributesByLabelSetId: keyBy(attributes, ({ labelSetId }) => labelSetId ?? ""),
  systemPageType: page?.systemPageType,
  isShowingCurrentUser: profile.personId === viewerId,
}));

type Route = Pick<SubjectHeaderProps, "routeParams">;

/** Those who come from an organisation's leads have it in their address. */
function withOrganizationOfRoute(): Composer<Readonly<{ organization?: RecordIn<"organizations"> }>, Route>;
function withOrganizationOfRoute() {
  // Without an `organizationId` in the route no lookup is made, and the chain goes on without an
  // `organization`.
  return branch(
    ({ routeParams }: Route) => Boolean(routeParams?.["organizationId"]),
    withOrganization({ profilePropName: "organizationProfile", shouldBlock: false })(),
  );
}

/**
 * Of `profile` only its presence is tested, so its type is left open. `styleName` is for the view
 * shown in its place.
 */
type Sought = Readonly<{ profile?: unknown; styleName: StyleName }>;

/** People leave, and links to them stay. */
function exceptWhoHasLeft(): Composer<object, Sought>;
function exceptWhoHasLeft() {
  // `renderComponent` ends the chain: without a profile neither `withPerson` nor `PersonHeader` is
  // mounted.
  return branch(({ profile }: Sought) => !profile, renderComponent<Sought>(PersonNotThere));
}

/**
 * Each step sees the props of those above it, and a later one replaces a prop of the same name.
 * The store therefore comes after the organisation, so that `location` is the address in the end
 * and not a place.
 */
export default compose(
  communityAware({ callerName: "PersonHeader" }),
  // An organisation brings a `location` too: its place.
  withOrganizationOfRoute(),
  withReduxConnect(({ auth, routing }: StoreState) => ({
    viewerId: auth.get("personId"),
    location: routing.locationBeforeTransitions ?? undefined,
  })),
  // In this order the server is asked for both at once: the person's attributes below begin with the profile.
  attributesData({ collectionName: COLLECTIONS_NAMES.PEOPLE_PROFILES, shouldBlock: true }),
  profileByPersonId(),
  exceptWhoHasLeft(),
  withPerson,
)(PersonHeader);
