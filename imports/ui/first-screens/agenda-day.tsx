/*
 * Finds the sessions of one day that are not private and draws them. The search takes its range
 * from the props startsAt and endsAt, and DayView chooses between the list, a waiting text and a
 * message that the day is empty.
 */
import { Nothing, Waiting } from "imports/ui/first-screens/message";
import { Sessions } from "imports/ui/first-screens/sessions";
import { withSurroundings } from "imports/ui/first-screens/with-surroundings";
import { meetingsBySearch } from "korvessa-ui/containers/helpers/meetings/by-search-data";
import { prepareData } from "korvessa-ui/containers/helpers/meetings/prepare-data";
import { compose } from "korvessa-ui/util/compose/composer";
import type { ComponentProps } from "korvessa-vendor/react";

type Day = Readonly<{ startsAt: Date; endsAt: Date }>;

function DayView(props: ComponentProps<typeof Sessions>) {
  const { meetings, isLoading } = props;
  // Sessions that are there are shown even while loading goes on. The empty message has to wait
  // for its end, or it would appear too early.
  if (meetings.length > 0) return <Sessions {...props} />;
  return isLoading ? <Waiting /> : <Nothing>Nothing takes place on this day.</Nothing>;
}

/** The sessions of one day. */
export const AgendaDay = compose(
  meetingsBySearch({
    setIsLoading: false,
    // Both ends are included and only the start counts: a session that begins before endsAt and
    // runs beyond it still belongs to the day.
    getOverrideTerms: ({ startsAt, endsAt }: Day) => ({
      isPrivate: false,
      findWithinRange: [{ field: "startsAt", gte: startsAt, lte: endsAt }],
    }),
  })({ additionalPropsToWatch: ["startsAt", "endsAt"] }),
  withSurroundings,
  prepareData,
)(DayView);
