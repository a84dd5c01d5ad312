/*
 * Finds the place to map from the ids in the route. They are turned into props first, then a
 * meeting or an organisation is fetched where its id is there, and the id of the resulting
 * location decides whether map data is fetched. The view gets either these props or the samples,
 * as withDataByContext settles.
 */
import { PreviewMapWidget } from "korvessa-ui/components/widgets/preview-map/preview-map";
import { withDataByContext } from "korvessa-ui/composers/with-data-by-context";
import type { CommunityProps, RouteProps } from "korvessa-ui/containers/helpers/container";
import { mapByLocationData } from "korvessa-ui/containers/helpers/maps/by-location";
import meetingById from "korvessa-ui/containers/helpers/meetings/by-id-data";
import { withOrganization } from "korvessa-ui/containers/helpers/organizations";
import { adds, compose } from "korvessa-ui/util/compose/composer";
import type { Composer } from "korvessa-ui/util/compose/composer";
import {
  SAMPLE_LOCATION,
  SAMPLE_MEETING,
  SAMPLE_ORGANIZATION,
} from "korvessa-utilities/constants/preview-samples";
import { branch } from "korvessa-vendor/composers";

type Ids = Readonly<{ meetingId?: string | undefined; organizationId?: string | undefined }>;

/**
 * Without route params both ids are undefined, and neither the meeting nor the organisation is
 * fetched.
 */
const withIds = adds("withIds", ({ routeParams }: RouteProps): Ids => ({
  meetingId: routeParams?.["meetingId"],
  organizationId: routeParams?.["organizationId"],
}));

const withSamples = adds("withSamples", () => ({
  meeting: SAMPLE_MEETING,
  organization: SAMPLE_ORGANIZATION,
  // It is on no map.
  location: { _id: SAMPLE_LOCATION._id, name: SAMPLE_LOCATION.name },
}));

type Placed = Readonly<{ location?: Readonly<{ _id: string }> | null | undefined }>;

/**
 * This signature is the one that callers see: it hides the props which the steps pass among
 * themselves.
 */
function withPlace(): Composer<object, CommunityProps & RouteProps>;
function withPlace() {
  // Each branch tests a prop that an earlier step has added, so the steps cannot change places.
  // With no location, locationId is undefined and the map step is left out.
  return compose(
    withIds,
    branch(({ meetingId }: Ids) => Boolean(meetingId), meetingById()),
    branch(({ organizationId }: Ids) => Boolean(organizationId), withOrganization()()),
    adds("withLocationId", ({ location }: Placed) => ({ locationId: location?._id })),
    branch(({ locationId }: Readonly<{ locationId?: string }>) => Boolean(locationId), mapByLocationData()),
  );
}

/** Shows where the page's meeting or organisation is. */
export const MapOfPage = withDataByContext(withSamples, withPlace())(PreviewMapWidget);
