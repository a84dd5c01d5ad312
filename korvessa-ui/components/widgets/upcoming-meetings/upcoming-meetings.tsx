/*
 * Shows a member's next meetings as cards, or a pointer to the full agenda when there are none.
 * The meetings, the number of further ones and the profile attributes come in as props, so nothing
 * is fetched here. `widgetConfig` is taken out for the heading, and the remaining props go to the
 * frame, whose `styleName` the cards share.
 */
import { MeetingCardItem } from "korvessa-ui/components/meetings/card/card";
import type { ListedMeeting } from "korvessa-ui/components/meetings/table/group";
import { AppLink } from "korvessa-ui/components/shared/app-link";
import { getDefaultUpcomingMeetingsWidgetHeading } from "korvessa-ui/components/shared/widget-headings";
import { WidgetFrame } from "korvessa-ui/components/widgets/widget-frame";
import type { WidgetViewProps } from "korvessa-ui/components/widgets/widget-frame";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import { withElementQueries } from "korvessa-ui/composers/with-element-queries/with-element-queries";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { compose } from "korvessa-ui/util/compose/composer";
import { getUrl } from "korvessa-utilities/constants/system-pages";

type Props = WidgetViewProps<"UpcomingMeetings"> &
  Readonly<{
    /**
     * A missing list is treated like an empty one, so both lead to the empty state.
     */
    meetings?: readonly ListedMeeting[] | undefined;
    /** How many meetings the member has besides. */
    extraMeetingsCount?: number | undefined;
    /**
     * Not used here but handed to each card unchanged.
     */
    attributes?: readonly RecordIn<"profiles-attributes">[] | undefined;
  }>;

/**
 * Takes the place of the whole listing, so neither the heading nor the count of further meetings
 * is seen with it. A count of 3 beside a filled list gives "You have 3 more meetings." and a link,
 * a count of 0 gives neither.
 */
const Nothing = () => (
  <div className="flexlist-umeetings_empty is-empty" data-cy="flexlist-umeetings_empty">
    <i className="is-empty_icon fal fa-calendar-times fa-3x" aria-hidden />
    <h6 className="flexlist-umeetings_title is-empty_heading">You have no upcoming meetings</h6>
    <p className="is-empty_text">
      View the Full Agenda and start planning for the event.
      <br />
      <AppLink className="button" to={getUrl("MEETINGS")}>
        Full Agenda
      </AppLink>
    </p>
  </div>
);

/** The next meetings of the member's own agenda. */
export const UpcomingMeetings = ({
  meetings = [],
  extraMeetingsCount = 0,
  attributes,
  widgetConfig,
  ...frame
}: Props) => (
  <WidgetFrame {...frame}>
    <div className="flexlist flexlist-umeetings attendee no-toolbar">
      {meetings.length === 0 ? (
        <Nothing />
      ) : (
        <>
          <div className="listing">
            <h6 className="flexlist-umeetings_title">
              {widgetConfig.heading || getDefaultUpcomingMeetingsWidgetHeading()}
            </h6>
            <ul className="flex-block">
              {meetings.map((meeting) => (
                <MeetingCardItem
                  key={meeting._id}
                  id={meeting._id}
                  item={meeting}
                  showDay
                  styleName={frame.styleName}
                  attributes={attributes}
                />
              ))}
            </ul>
          </div>
          <div className="flexlist-umeetings_meta">
            {extraMeetingsCount > 0 && (
              <p className="flexlist-umeetings_other">
                {`You have ${extraMeetingsCount} more meetings. `}
                <AppLink className="flexlist-umeetings_view-all" to={getUrl("MY_AGENDA")}>
                  View All
                </AppLink>
              </p>
            )}
          </div>
        </>
      )}
    </div>
  </WidgetFrame>
);

/**
 * The wrappers supply the style names and the element queries. The bare component is exported too,
 * and whoever uses that one must pass `styleName` themselves.
 */
export default compose(styleNames(), withElementQueries())(UpcomingMeetings);
