/*
 * Draws one list of meeting cards, each through the manager's Item, which is given the card and
 * its loader as components. Settings common to the cards are picked from the list's own props by
 * name, so whatever else the caller passes stops here.
 */
import type { AgendaManager } from "korvessa-ui/components/meetings/agenda-manager";
import { MeetingCardItem } from "korvessa-ui/components/meetings/card/card";
import { Loader } from "korvessa-ui/components/shared/tables/grouped/loader";
import type { PaginableRef } from "korvessa-ui/composers/paginable/element-refs";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import type { Prepared } from "korvessa-ui/containers/helpers/meetings/prepare-data";
import { pick } from "korvessa-vendor/lodash";
import type { ComponentProps } from "korvessa-vendor/react";

/**
 * The prepared fields may be missing, so whoever reads them needs a default or a check.
 */
export type ListedMeeting = RecordIn<"meetings"> & Partial<Prepared>;

type Card = ComponentProps<typeof MeetingCardItem>;

/** What the list says of all its cards. */
const FOR_CARDS = [
  "addMembership",
  "agendaView",
  "alwaysShowSpeakers",
  "attributes",
  "community",
  "enabledForMemberships",
  "isSelected",
  "removeMembership",
  "select",
  "showDay",
  "styleName",
  "unselect",
] as const satisfies readonly (keyof Card)[];

/**
 * Derived from the names above: a setting added there is both accepted by the list and handed to
 * the cards.
 */
export type CardsProps = Partial<Pick<Card, (typeof FOR_CARDS)[number]>>;

type Props = CardsProps &
  Readonly<{
    meetings: readonly ListedMeeting[];
    /**
     * Item is told the meeting's id as its name as well as its id.
     */
    PaginableManager: Pick<AgendaManager, "Item">;
    paginableRef?: PaginableRef | undefined;
  }>;

/** The cards of the meetings that begin at one time. */
export const Group = (props: Props) => (
  <ul className="flex-block timeslot" ref={props.paginableRef}>
    {props.meetings.map((meeting) => (
      <props.PaginableManager.Item<Card>
        {...pick(props, FOR_CARDS)}
        key={`itemband-${meeting._id}`}
        name={meeting._id}
        id={meeting._id}
        item={meeting}
        component={MeetingCardItem}
        loaderComponent={Loader}
      />
    ))}
  </ul>
);

export default Group;
