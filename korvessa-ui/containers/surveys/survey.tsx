import { Surveys as SurveysView } from "korvessa-ui/components/surveys/survey";
import { communityAware } from "korvessa-ui/composers/community-aware";
import scrollTarget from "korvessa-ui/composers/scroll-target/scroll-target";
import { withElementQueries } from "korvessa-ui/composers/with-element-queries/with-element-queries";
import type { RecordIn, RouteProps } from "korvessa-ui/containers/helpers/container";
import { forOrganizationData } from "korvessa-ui/containers/helpers/organizations/profiles";
import { useRouteParams } from "korvessa-ui/hooks/use-route-params";
import type { RouteParams } from "korvessa-ui/router/routes";
import { adds, compose } from "korvessa-ui/util/compose/composer";
import type { Composer } from "korvessa-ui/util/compose/composer";
import { _console } from "korvessa-utilities/common/console";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import type { ComponentType } from "korvessa-vendor/react";

const { MEETINGS, ORGANIZATIONS_PROFILES, PAGES } = COLLECTIONS_NAMES;

type Profile = Readonly<{ organizationProfileId?: string | undefined }>;

const bringProfile = compose(
  forOrganizationData(),
  adds(
    "withOrganizationProfileId",
    ({ profile }: Readonly<{ profile?: RecordIn<"organizations-profiles"> | undefined }>) => ({
      organizationProfileId: profile?._id,
    }),
  ),
);

/** On the page of an organisation the polls wait for its profile. */
function withOrganizationProfile(): Composer<Profile, RouteProps>;
function withOrganizationProfile() {
  return (View: ComponentType<object>): ComponentType<RouteProps> => {
    const OfOrganization = bringProfile(View);
    return (props: RouteProps) => {
      const organizationId = props.routeParams?.["organizationId"];
      return organizationId ? (
        <OfOrganization {...props} organizationId={organizationId} />
      ) : (
        <View {...props} />
      );
    };
  };
}

type Given = Profile & Readonly<{ params: RouteParams; pageId?: string | undefined }>;

type Entity = Readonly<{ entityId?: string | undefined; entityCollectionName?: string | undefined }>;

/** What the polls of a page are about. */
function entityOf({ params, organizationProfileId, pageId }: Given): Entity {
  const meetingId = params["meetingId"] ?? undefined;
  if (meetingId) return { entityId: meetingId, entityCollectionName: MEETINGS };
  if (organizationProfileId)
    return { entityId: organizationProfileId, entityCollectionName: ORGANIZATIONS_PROFILES };
  if (pageId) return { entityId: pageId, entityCollectionName: PAGES };
  _console.error(
    `collectionName not found for survey, props meetingId=${meetingId}, organizationProfileId=${organizationProfileId}, pageId=${pageId}`,
  );
  return {};
}

function whereAsked(): Composer<object, Entity>;
function whereAsked() {
  return (View: ComponentType<Entity>): ComponentType<Entity> =>
    (props: Entity) =>
      props.entityId && props.entityCollectionName ? <View {...props} /> : null;
}

/** The polls of a page: those of its meeting, else of its organisation, else its own. */
export const Surveys = compose(
  communityAware({ callerName: "Surveys" }),
  withElementQueries(),
  adds("withParams", () => ({ params: useRouteParams() })),
  withOrganizationProfile(),
  adds("withEntity", (props: Given) => ({
    ...entityOf(props),
    surveyInstanceId: props.params["surveyInstanceId"] ?? undefined,
  })),
  whereAsked(),
  scrollTarget({ getName: ({ contextId }: Readonly<{ contextId: string }>) => `surveys-${contextId}` }),
)(SurveysView);

export default Surveys;
