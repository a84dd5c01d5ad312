/*
 * Works out which organisation the settings page is about and whether the reader may see it.
 * `usePlace` finds the organisation from the route, a lead or the reader's own profile, and
 * `forStaff` uses the result to draw the settings, an empty state, a refusal or nothing. The
 * community, the organisation and the widget data are wrapped inside that gate, so none of their
 * containers is mounted for a reader who is turned away.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { EmptyState } from "korvessa-ui/components/shared/empty-state";
import PermissionDenied from "korvessa-ui/components/shared/errors/permission-denied";
import { OrganizationSettingsWidget } from "korvessa-ui/components/widgets/organization-settings";
import { communityAware } from "korvessa-ui/composers/community-aware";
import { currentPersonAware } from "korvessa-ui/composers/current-person-aware";
import type { CurrentProfile } from "korvessa-ui/composers/current-person-aware";
import type { RouteProps } from "korvessa-ui/containers/helpers/container";
import { withOrganization } from "korvessa-ui/containers/helpers/organizations";
import { widget } from "korvessa-ui/containers/widgets/widget";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import { adds, compose } from "korvessa-ui/util/compose/composer";
import { memberProfile } from "korvessa-ui/util/member-profile";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { subscribe } from "korvessa-utilities/lib/ddp/subscribe";
import type { ComponentType } from "korvessa-vendor/react";

type Given = RouteProps & Readonly<{ profile?: CurrentProfile }>;

type Place = Readonly<{
  organizationId: string | undefined;
  namedOrganizationId: string | undefined;
  peopleProfile: CurrentProfile;
}>;

/** The address names an organisation, or one of its leads; without either it is the reader's own. */
function usePlace({ routeParams, profile }: Given): Place {
  const leadId = routeParams?.["leadId"];
  const own = memberProfile(profile)?.staffOrganizationId;
  const ofLead = useTracker(() => {
    if (!leadId) return undefined;
    // The subscription brings the lead to the browser. Until it is there `findOne` gives
    // undefined, and the reader's own organisation stands in.
    subscribe("leads#byId", { id: leadId });
    return getCollection(COLLECTIONS_NAMES.LEADS).findOne(leadId)?.organizationId;
  }, [leadId]);
  // The route's organisation comes first, then the lead's, then the reader's own. A lead of one's
  // own booth does not count as naming an organisation: with own "a", a lead of "a" leaves
  // `namedOrganizationId` undefined, and a lead of "b" gives "b" for both ids. An id in the route
  // is kept even if it equals the own one.
  const named = routeParams?.["organizationId"] ?? (ofLead === own ? undefined : ofLead);
  return { organizationId: named ?? own, namedOrganizationId: named, peopleProfile: profile };
}

const NoOrganization = () => (
  <EmptyState
    icon="fal fa-building"
    title="You look after no organisation here"
    text="Whoever works at a booth finds it on this page."
  />
);

const forStaff =
  <Props extends object>(View: ComponentType<Props>) =>
  (props: Props & Place) => {
    const { organizationId, peopleProfile } = props;
    const member = memberProfile(peopleProfile);
    // This stands before the check for administrators, so they too get the empty state when no
    // organisation is known. A reader without a member profile passes on and ends at null.
    if (member && !organizationId) return <NoOrganization />;
    const isStaff = member?.staffOrganizationId && member.staffOrganizationId === organizationId;
    if (isStaff || member?.membership?.isAdmin || member?.membership?.isKorvessaAdmin)
      return <View {...props} />;
    // The staff of another organisation may open the page, but not for this one.
    return member ? <PermissionDenied /> : null;
  };

export default compose(
  currentPersonAware(),
  adds("withOwnOrganization", usePlace),
)(
  forStaff(
    compose(
      communityAware({ callerName: "OrganizationSettings" }),
      withOrganization()(),
      widget("OrganizationSettings"),
    )(OrganizationSettingsWidget),
  ),
);
