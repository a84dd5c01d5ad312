/*
 * Makes a container that finds an organisation's id in the props, subscribes to its profile within
 * the community and passes the profile on once the subscription has loaded. The id is the first
 * non-empty one of the direct prop, the route and params.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type { CommunityProps, RecordIn, RouteProps } from "korvessa-ui/containers/helpers/container";
import { composeWithTracker } from "korvessa-ui/util/compose/compose-with-tracker";
import type { OnData } from "korvessa-ui/util/compose/compose-with-tracker";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { subscribe } from "korvessa-utilities/lib/ddp/subscribe";

type Id = string | null | undefined;
type Needed = CommunityProps &
  RouteProps &
  Readonly<{ organizationId?: Id; params?: Readonly<Record<string, Id>> | null | undefined }>;

type Added = Readonly<{ profile: RecordIn<"organizations-profiles"> | undefined }>;

/** Brings how an organisation takes part in the event. */
export const forOrganizationData = () =>
  composeWithTracker(
    (props: Needed, onData: OnData<Added>) => {
      const { communityId, routeParams, params } = props;
      const organizationId =
        props.organizationId || routeParams?.["organizationId"] || params?.["organizationId"];
      // Without an id nothing is subscribed to and onData is not called.
      if (!organizationId) return;
      const terms = { organizationId, communityId };
      if (subscribe("organizations/profiles#byOrganizationId", terms).isLoading()) return;
      const profiles = getCollection(COLLECTIONS_NAMES.ORGANIZATIONS_PROFILES);
      // By now loading is over, so an undefined profile means that no record matched, not that it
      // is still on its way.
      onData(null, { profile: profiles.findOne({ organizationId }) });
    },
    { propsToWatch: ["organizationId", "routeParams", "params"] },
  );

export default forOrganizationData;
