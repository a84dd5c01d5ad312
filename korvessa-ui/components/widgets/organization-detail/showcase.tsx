/*
 * Lists the sessions it is given as cards, each with its day, under a heading. The data passes
 * through prepareData before it is rendered, and the caller decides whether there is anything to
 * show.
 */
import { MeetingCardItem } from "korvessa-ui/components/meetings/card/card";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { prepareData } from "korvessa-ui/containers/helpers/meetings/prepare-data";
import type { Prepared } from "korvessa-ui/containers/helpers/meetings/prepare-data";

/**
 * The prepared fields are part of the type because the cards get each meeting as it is.
 */
type Props = Readonly<{ meetings: readonly (RecordIn<"meetings"> & Prepared)[]; styleName: StyleName }>;

/** The organisation's sessions. */
export const Showcase = prepareData(({ meetings, styleName }: Props) => (
  <section {...styleName("meetings")}>
    <h3 className="nested-meetings-title">Our sessions</h3>
    <ul className="nested-meetings-card-container">
      {meetings.map((meeting) => (
        <MeetingCardItem key={meeting._id} id={meeting._id} item={meeting} styleName={styleName} showDay />
      ))}
    </ul>
  </section>
));
