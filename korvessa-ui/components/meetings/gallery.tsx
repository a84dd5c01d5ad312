import { isTouched } from "korvessa-utilities/common/is-touched";
import { MeetingCardItem } from "korvessa-ui/components/meetings/card/card";
import type { ListedMeeting } from "korvessa-ui/components/meetings/table/group";
import { SearchInput } from "korvessa-ui/components/messages/search";
import { PaginationButtonBar } from "korvessa-ui/components/shared/tables/grouped/pagination-button-bar";
import { WidgetFrame } from "korvessa-ui/components/widgets/widget-frame";
import type { Manager } from "korvessa-ui/composers/paginable/manager";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { textOf } from "korvessa-utilities/common/operation";
import type { SearchTerm } from "korvessa-utilities/common/url/search-param-builder";
import { COMPARATOR_OPERATOR } from "korvessa-utilities/constants/list-filter";
import { debounce } from "korvessa-vendor/lodash";
import { useEffect, useMemo, useState } from "korvessa-vendor/react";
import type { ComponentProps } from "korvessa-vendor/react";

type Search = (searchBy?: readonly SearchTerm[]) => void;
type Card = ComponentProps<typeof MeetingCardItem>;

type Props = Pick<Card, "addMembership" | "removeMembership"> &
  Readonly<{
    meetings?: readonly ListedMeeting[] | undefined;
    /** How many there are, as far as they are searched for, and how many without the search. */
    meetingsCount?: number | undefined;
    meetingsCountIgnoringSearchBy?: number | undefined;
    limit?: number | undefined;
    PaginableManager: Pick<Manager, "LoaderTop" | "LoaderBottom">;
    /** The meeting whose own meetings are shown, page by page. Those of a person or an organisation come at once. */
    parentId?: string | undefined;
    title?: string | undefined;
    tagName?: string | undefined;
    styleName: StyleName;
    isSearchEnabled?: boolean | undefined;
    searchBy?: readonly SearchTerm[] | undefined;
    onSearchByFields?: Search | undefined;
    onRowClick?: ((meeting: ListedMeeting) => void) | undefined;
    meetingAttributes?: readonly RecordIn<"profiles-attributes">[] | undefined;
  }>;

/** So many are overlooked without a search. */
const FEW = 9;
/** How long somebody pauses before their search begins, in milliseconds. */
const PAUSE = 250;

/** A meeting is found by what is written about it, or by its name. */
const termsFor = (value: string): SearchTerm[] | undefined =>
  value.trim()
    ? ["_searchCache.value", "name"].map((field) => ({
        field,
        fieldKey: field,
        comparator: COMPARATOR_OPERATOR.REGEX,
        value: value.trim(),
        disjunctive: true,
      }))
    : undefined;

/** The meetings of a person, an organisation or another meeting, as cards. */
export function MeetingGallery({
  meetings = [],
  meetingsCount = meetings.length,
  meetingsCountIgnoringSearchBy = 0,
  limit,
  PaginableManager,
  parentId,
  title,
  tagName,
  styleName,
  isSearchEnabled = false,
  searchBy = [],
  onSearchByFields,
  onRowClick,
  meetingAttributes,
  addMembership,
  removeMembership,
}: Props) {
  const [text, setText] = useState(textOf(searchBy[0], "value") ?? "");
  const search = useMemo(
    () => debounce((value: string) => onSearchByFields?.(termsFor(value)), PAUSE),
    [onSearchByFields],
  );
  useEffect(() => () => search.cancel(), [search]);
  const frame = { styleName, tagName };
  if (meetings.length === 0 && meetingsCountIgnoringSearchBy === 0) return <WidgetFrame {...frame} />;

  const clear = (): void => {
    search.cancel();
    setText("");
    onSearchByFields?.();
  };
  return (
    <WidgetFrame {...frame}>
      {title && meetings.length > 0 && <h2 {...styleName("heading")}>{title}</h2>}
      {isSearchEnabled && meetingsCountIgnoringSearchBy > FEW && (
        <div {...styleName("search")}>
          <SearchInput
            // A phone would open its keyboard, and scroll past the session to it.
            autoFocus={!isTouched()}
            placeholder="Search meeting list..."
            disableWhenOffline={false}
            value={text}
            onChange={({ target }) => setText(target.value)}
            onKeyUp={() => search(text)}
            onClear={clear}
          />
        </div>
      )}
      <ul {...styleName("list")}>
        {meetings.map((meeting) => (
          <MeetingCardItem
            key={meeting._id}
            id={meeting._id}
            item={meeting}
            enabledForMemberships
            showDay
            {...{ addMembership, removeMembership, styleName }}
            attributes={meetingAttributes}
            {...(onRowClick && { onClick: () => onRowClick(meeting) })}
          />
        ))}
      </ul>
      {parentId && (
        <PaginationButtonBar count={meetingsCount} limit={limit} PaginableManager={PaginableManager} />
      )}
    </WidgetFrame>
  );
}
