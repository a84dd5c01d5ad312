import { MeetingsGalleryWidget } from "korvessa-ui/components/widgets/meetings-gallery/meetings-gallery";
import type { WidgetConfigOf } from "korvessa-ui/components/widgets/widget-frame";
import { currentPersonAware } from "korvessa-ui/composers/current-person-aware";
import reduxTable from "korvessa-ui/composers/redux-table";
import type { RecordIn, RouteProps } from "korvessa-ui/containers/helpers/container";
import { meetingsByOrganizationId } from "korvessa-ui/containers/helpers/meetings/by-organization";
import { meetingsBySpeaker } from "korvessa-ui/containers/helpers/meetings/by-speaker";
import { prepareData } from "korvessa-ui/containers/helpers/meetings/prepare-data";
import { withChildrenData } from "korvessa-ui/containers/helpers/meetings/with-children-data";
import { attributesByCollectionName as attributesData } from "korvessa-ui/containers/helpers/profiles/attributes/by-collection-name";
import type { WidgetPlace } from "korvessa-ui/containers/widgets/containers";
import { meetingsSortOf } from "korvessa-ui/containers/widgets/shared/meetings-sort";
import { widget } from "korvessa-ui/containers/widgets/widget";
import { adds, compose } from "korvessa-ui/util/compose/composer";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import type { ComponentProps } from "korvessa-vendor/react";
import { useIntl } from "korvessa-vendor/react-intl";

const PAGE = 10;

type Configured = RouteProps &
  Readonly<{ widgetConfigId: string; widgetConfig: WidgetConfigOf<"MeetingsGallery"> }>;

const getDefaults = ({ widgetConfig: { limit = 0, sortBy } }: Configured) => ({
  sortBy: meetingsSortOf(sortBy),
  limit: limit > 0 ? limit : PAGE,
});

/** Each page of a meeting keeps its own search and place. */
const getName = ({ widgetConfigId, routeParams }: Configured): string =>
  ["meetingsGalleryWidgetTable", widgetConfigId, routeParams?.["meetingId"]].filter(Boolean).join("-");

/** How long the list is, for its pages: what was counted, else what is there. */
const withLength = adds(
  "withLength",
  ({
    meetings = [],
    meetingsCount,
  }: Readonly<{ meetings?: readonly unknown[]; meetingsCount?: number }>) => ({
    filterCount: meetingsCount ?? meetings.length,
  }),
);

const inside = adds("inside", ({ routeParams }: RouteProps) => ({
  parentId: routeParams?.["meetingId"],
  isSearchEnabled: true,
}));
/** Those of one organisation or person have no pages: all are shown, unless the administrator wants the first ones alone. */
const ofOrganization = adds("ofOrganization", ({ routeParams, widgetConfig: { limit = 0 } }: Configured) => ({
  paramOrganizationId: routeParams?.["organizationId"],
  limit,
}));
const ofSpeaker = adds("ofSpeaker", ({ routeParams, widgetConfig: { limit = 0 } }: Configured) => ({
  paramPersonId: routeParams?.["personId"],
  limit,
}));

const Children = compose(inside, withChildrenData, prepareData, withLength)(MeetingsGalleryWidget);
const Showcases = compose(
  ofOrganization,
  meetingsByOrganizationId({ organizationPropName: "paramOrganizationId" }),
  prepareData,
  withLength,
)(MeetingsGalleryWidget);
const Talks = compose(
  ofSpeaker,
  meetingsBySpeaker({ speakerPropName: "paramPersonId" }),
  prepareData,
  withLength,
)(MeetingsGalleryWidget);

/** The meetings of whom or what the page's address names: a speaker, an organisation, or the meeting around them. */
const Gallery = compose(
  widget("MeetingsGallery"),
  currentPersonAware(),
  attributesData({ collectionName: COLLECTIONS_NAMES.MEETINGS }),
  adds("withMeetingAttributes", ({ attributes }: { attributes?: RecordIn<"profiles-attributes">[] }) => ({
    meetingAttributes: attributes,
  })),
  reduxTable({ getName, getDefaults }),
)((props: ComponentProps<typeof Talks> & RouteProps) => {
  const intl = useIntl();
  const { personId, organizationId, meetingId } = props.routeParams ?? {};
  const title = organizationId
    ? intl.formatMessage({ id: "showcases", defaultMessage: "Showcases" })
    : undefined;
  if (personId) return <Talks {...props} title={title} />;
  if (organizationId) return <Showcases {...props} title={title} />;
  return meetingId ? <Children {...props} /> : null;
});

/** Another page begins anew: the composers would go on showing the last one until its meetings have come. */
const MeetingsGallery = (props: WidgetPlace) => (
  <Gallery key={Object.values(props.routeParams ?? {}).join()} {...props} />
);

export default MeetingsGallery;
