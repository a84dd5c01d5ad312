/*
 * Works out whether somebody may scan and for what: leads at a booth, a meeting's door or the
 * event's entrance. The device is checked first, then the person and their organisation are
 * brought in, and only then can permission be judged. Those who pass get their scanning place from
 * the address and their rights, and a meeting is fetched only if one was chosen. A refusal draws
 * words in place of everything further in.
 */
import { AppLink } from "korvessa-ui/components/shared/app-link";
import { EmptyState } from "korvessa-ui/components/shared/empty-state";
import { ScannerWidget } from "korvessa-ui/components/widgets/scanner/scanner";
import { communityAware } from "korvessa-ui/composers/community-aware";
import { currentPersonAware } from "korvessa-ui/composers/current-person-aware";
import type { CurrentProfile } from "korvessa-ui/composers/current-person-aware";
import { withReduxConnect } from "korvessa-ui/composers/with-redux-connect";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import meetingById from "korvessa-ui/containers/helpers/meetings/by-id-data";
import { withOrganization } from "korvessa-ui/containers/helpers/organizations";
import { widget } from "korvessa-ui/containers/widgets/widget";
import type { Community } from "korvessa-ui/contexts/community";
import type { RouteParams } from "korvessa-ui/router/routes";
import { adds, compose } from "korvessa-ui/util/compose/composer";
import type { Composer } from "korvessa-ui/util/compose/composer";
import { memberProfile } from "korvessa-ui/util/member-profile";
import { textOf } from "korvessa-utilities/common/operation";
import {
  isAllowedToCreateEventCheckIn,
  isScannerAvailable,
  isScannerNotAllowedForCheckIn,
  isScannerNotAllowedForLeadRetrieval,
  isSuperStaff,
} from "korvessa-utilities/common/scanner";
import { APP_SUB_PATHS } from "korvessa-utilities/constants/app-paths";
import { CONFIGS, getUrl } from "korvessa-utilities/constants/system-pages";
import { branch } from "korvessa-vendor/composers";
import type { ComponentType, ReactNode } from "korvessa-vendor/react";

/**
 * What the checks read. A refusal needs isLoggedIn to be exactly true, so while it is undefined or
 * false the permission check lets the view through.
 */
type Around = Readonly<{
  community: Community;
  isLoggedIn?: boolean | undefined;
  profile?: CurrentProfile | undefined;
  organizationProfile?: RecordIn<"organizations-profiles"> | undefined;
  routeParams?: RouteParams | undefined;
}>;

/** Draws these words in the place of the view where somebody cannot scan. */
const unless =
  <Needed extends object>(
    isRefused: (props: Needed) => boolean,
    words: string,
    more?: ReactNode,
  ): Composer<object, Needed> =>
  <Props extends object>(View: ComponentType<Props>) =>
    function Allowed(props: Props & Needed) {
      // On a refusal the view is not mounted, so the composers inside it do no work either.
      return isRefused(props) ? (
        <EmptyState icon="fal fa-barcode-read" title={words}>
          {more && <p className="is-empty_text">{more}</p>}
        </EmptyState>
      ) : (
        <View {...props} />
      );
    };

/**
 * The organisation id is lifted out of the profile because the next step fetches the organisation
 * only when it is set. The profile itself also goes on under the name personProfile.
 */
const withStaff = adds("withStaff", ({ profile }: Pick<Around, "profile">) => ({
  staffOrganizationId: textOf(profile, "staffOrganizationId"),
  personProfile: profile,
}));

/** A member who neither collects leads nor stands at a door has nothing to scan. */
const isNotAllowed = ({ isLoggedIn, community, organizationProfile, profile }: Around): boolean =>
  isLoggedIn === true &&
  isScannerNotAllowedForLeadRetrieval(community, organizationProfile) &&
  isScannerNotAllowedForCheckIn(community, memberProfile(profile));

/** At whose door the member stands. Only who could do both is told apart by the address. */
const withPlaces = adds(
  "withPlaces",
  ({ community, profile, organizationProfile, routeParams = {} }: Around) => {
    const personProfile = memberProfile(profile);
    // Both are undefined at the plain scanner address.
    const { meetingIdToCheckIn, communityIdToCheckIn } = routeParams;
    // A booth is meant only when the address names no door and collecting leads is allowed. With
    // meetingIdToCheckIn set to m1 it is false, even for somebody who may collect leads.
    const isForBooth =
      !meetingIdToCheckIn &&
      !communityIdToCheckIn &&
      !isScannerNotAllowedForLeadRetrieval(community, organizationProfile);
    // The name of the organisation that the leads are for; undefined at a door.
    const leadsOf = isForBooth ? organizationProfile?.name : undefined;
    // The scanner's own address followed by the community sub-path and id, by which somebody at a
    // booth can change over to the entrance.
    const pathToEntrance = [getUrl("SCANNER"), APP_SUB_PATHS.COMMUNITY, community._id].join("/");
    // For these members the address decides, so both ids pass as they are. The path to the
    // entrance is added only at the booth; at a door the spread of false adds nothing.
    if (isSuperStaff({ personProfile, community, organizationProfile }))
      return { meetingIdToCheckIn, communityIdToCheckIn, leadsOf, ...(isForBooth && { pathToEntrance }) };
    // For the others the entrance needs no address of its own: without a meeting, whoever may
    // check in at the event stands there.
    const isAtEntrance = !meetingIdToCheckIn && isAllowedToCreateEventCheckIn({ community, personProfile });
    // The id is taken from the current community, not from the address: for a member of c1 who may
    // check in, an address naming c2 still gives c1. Without that right it is undefined.
    return { meetingIdToCheckIn, communityIdToCheckIn: isAtEntrance ? community._id : undefined, leadsOf };
  },
);

/** Where members scan badges. */
export default compose(
  widget("Scanner"),
  unless(
    () => !isScannerAvailable(),
    "Scanner not available",
    "Codes are scanned with the event's app on a phone.",
  ),
  communityAware(),
  currentPersonAware(),
  withStaff,
  branch(
    ({ staffOrganizationId }: Readonly<{ staffOrganizationId?: string | undefined }>) =>
      Boolean(staffOrganizationId),
    withOrganization({ profilePropName: "organizationProfile" })(),
  ),
  unless(
    isNotAllowed,
    "Scanner is not allowed",
    <>
      Exhibitors scan here for leads where the organisers let them, and staff check people in. To be scanned
      yourself, show <AppLink to={CONFIGS.MY_QR_CODE.route}>your QR code</AppLink>.
    </>,
  ),
  withPlaces,
  branch(
    ({ meetingIdToCheckIn }: Readonly<{ meetingIdToCheckIn?: string | undefined }>) =>
      Boolean(meetingIdToCheckIn),
    meetingById(),
  ),
  withReduxConnect(),
)(ScannerWidget);
