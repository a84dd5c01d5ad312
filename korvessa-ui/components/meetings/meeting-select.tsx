/*
 * Lets somebody pick one meeting by typing part of its name. MeetingSelect keeps the typed text
 * and turns it into a search term, FoundMeetings gathers the matching meetings and the chosen one,
 * and Offer draws them as options. Typing comes back from the select through onSearch and starts
 * the next round, while a choice leaves through setMeetingId. The chosen id stays with the caller
 * and is not stored here.
 */
import { containsTyped } from "korvessa-ui/components/forms/fields/advanced-select/options";
import { getCollection } from "korvessa-platform/collection/registry";
import { AdvancedSelect } from "korvessa-ui/components/forms/fields/advanced-select/advanced-select";
import type { AdvancedSelectProps } from "korvessa-ui/components/forms/fields/advanced-select/advanced-select";
import { communityAware } from "korvessa-ui/composers/community-aware";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import meetingsBySearch from "korvessa-ui/containers/helpers/meetings/by-search-data";
import type { FormatDate } from "korvessa-ui/i18n/date-formatter";
import { useDateTimeFormatter } from "korvessa-ui/i18n/use-date-time-formatter";
import { compose } from "korvessa-ui/util/compose/composer";
import { composeWithTracker } from "korvessa-ui/util/compose/compose-with-tracker";
import type { OnData } from "korvessa-ui/util/compose/compose-with-tracker";
import { SHORT_WEEKDAY } from "korvessa-utilities/common/date-time/date-format";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { COMPARATOR_OPERATOR } from "korvessa-utilities/constants/list-filter";
import { subscribe } from "korvessa-utilities/lib/ddp/subscribe";
import { uniqBy } from "korvessa-vendor/lodash";
import { useState } from "korvessa-vendor/react";

type Meeting = RecordIn<"meetings">;

type Chosen = Readonly<{ meetingId?: string | null | undefined }>;

export type MeetingSelectProps = Omit<AdvancedSelectProps, "value" | "onChange" | "options"> &
  Chosen &
  Readonly<{
    /**
     * Receives null when the select reports anything but a single string key, as when the choice
     * is cleared.
     */
    setMeetingId?: ((meetingId: string | null) => void) | undefined;
    /** Never offered. */
    excludeIds?: readonly string[] | undefined;
    /** Offers no sessions within others. */
    onlyParents?: boolean | undefined;
  }>;

/**
 * The text is what is shown and also what the select filters by, so it has to contain the name. A
 * meeting without a start gets its name alone.
 */
const entryWith =
  (format: FormatDate) =>
  ({ _id, name, startsAtInTimeZone: start }: Meeting) => ({
    key: _id,
    text: start ? `${name} (${format(start, { showDate: true })})` : name,
  });

type Offered = Omit<MeetingSelectProps, "meetingId" | "excludeIds" | "onlyParents"> &
  Chosen &
  Readonly<{ chosen?: Meeting | undefined; meetings?: readonly Meeting[] }>;

/**
 * The chosen meeting comes first, and uniqBy keeps the first of equal ids: chosen A with found B
 * and A gives the options A and B. Props in rest can replace the focus settings and the
 * placeholder, but not the search settings, options or value set after them.
 */
const Offer = ({ chosen, meetings = [], meetingId, setMeetingId, ...rest }: Offered) => {
  const format = useDateTimeFormatter({ defaultDateFormat: SHORT_WEEKDAY });
  return (
    <AdvancedSelect
      autoFocus
      defaultActive
      placeholder="Type to search meetings"
      {...rest}
      showSearch
      optionFilterProp="text"
      filterOption={containsTyped}
      options={uniqBy([...(chosen ? [chosen] : []), ...meetings], "_id").map(entryWith(format))}
      value={meetingId}
      onChange={(key) => setMeetingId?.(typeof key === "string" ? key : null)}
    />
  );
};

/** The chosen meeting has its name also when nobody has searched for it. */
const withChosen = composeWithTracker(
  ({ meetingId }: Chosen, onData: OnData<Readonly<{ chosen: Meeting | undefined }>>) => {
    if (meetingId) subscribe("meetings/meetings#byIds", { ids: [meetingId] });
    // The lookup may find nothing, for instance before the subscription has delivered. The data is
    // passed on even so, and Offer then lists just the found meetings.
    const chosen = meetingId ? getCollection(COLLECTIONS_NAMES.MEETINGS).findOne(meetingId) : undefined;
    onData(null, { chosen });
  },
  { propsToWatch: ["meetingId"] },
  { composerName: "chosenMeeting" },
);

/**
 * excludeIds and onlyParents are named here as filters for the search, and Offer's own props leave
 * them out.
 */
const FoundMeetings = compose(
  communityAware({ callerName: "MeetingSelect" }),
  withChosen,
  meetingsBySearch({ setIsLoading: false, unsubscribeOnChangeFilter: false })({
    filterProps: ["excludeIds", "onlyParents"],
    getDefaultTerms: () => ({ skipRelated: true, limit: 20 }),
  }),
)(Offer);

/** Chooses one meeting of the event, by its name. */
export function MeetingSelect(props: MeetingSelectProps) {
  const [typed, setTyped] = useState("");
  // Surrounding spaces do not count: " key " searches for "key", and spaces alone give no search
  // term at all.
  const value = typed.trim();
  const term = { value, field: "name", fieldKey: "name", comparator: COMPARATOR_OPERATOR.REGEX };
  // searchBy and onSearch come after the caller's props, so a caller cannot break the loop between
  // typing and searching.
  return <FoundMeetings {...props} searchBy={value ? [term] : undefined} onSearch={setTyped} />;
}
