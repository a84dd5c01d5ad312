/*
 * Shows one event as a row that links to it, with its logo, name, days and place. Days and place
 * are left out when the event has none. The props declared here also serve the banner form, so
 * that the table can use either component in the same way.
 */
import { Image } from "korvessa-ui/components/image/image";
import { Icon } from "korvessa-ui/components/shared/icon";
import { LinkToEvent } from "korvessa-ui/components/widgets/event-picker/event-picker-link-to-event";
import type { PaginableRef } from "korvessa-ui/composers/paginable/element-refs";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import { useDateTimeFormatter } from "korvessa-ui/i18n/use-date-time-formatter";
import { LONG_YEAR } from "korvessa-utilities/common/date-time/date-format";
import { DEFAULT_IMAGES } from "korvessa-utilities/constants/images";
import type { Ref } from "korvessa-vendor/react";

export type EventItemProps = Readonly<{
  community: RecordIn<"communities">;
  userId?: string | null | undefined;
  styleName: StyleName;
  id?: string | undefined;
  /**
   * Neither this nor paginableRef is set by the table where it lists the events, and both may be
   * missing. With both, paginableRef is called with innerRef to make the ref of the row; otherwise
   * paginableRef itself is used.
   */
  innerRef?: Ref<never> | undefined;
  paginableRef?: PaginableRef | undefined;
}>;

/** An event with its logo, its days and its place. */
export function EventPickerListItem({
  community,
  userId,
  styleName,
  id,
  innerRef,
  paginableRef,
}: EventItemProps) {
  const { name, startsAt, endsAt, timeZone, location } = community;
  // Formats in the event's time zone, on which it depends what day a moment falls.
  const format = useDateTimeFormatter({ defaultDateFormat: LONG_YEAR, timeZone });
  const logo = useTracker(() => community.logoImage()?.url, [community]);
  // A missing date adds no entry, so an event with only a start shows one day. Start and end on
  // the same day give two equal texts, which the Set below reduces to one; a start on the 3rd and
  // an end on the 5th stay two, joined by a dash.
  const days = [startsAt, endsAt].flatMap((date) => (date ? format(date, { showDate: true }) : []));
  // The default logo is given twice: src takes it when the event has no logo, srcOnError when the
  // logo does not load.
  return (
    <li {...styleName("item")} id={id} ref={innerRef && paginableRef ? paginableRef(innerRef) : paginableRef}>
      <LinkToEvent communityToGo={community} userId={userId}>
        <Image
          {...styleName("logo")}
          src={logo || DEFAULT_IMAGES.LOGO.url}
          srcOnError={DEFAULT_IMAGES.LOGO.url}
          alt=""
        />
        <div {...styleName("info")}>
          <h3 {...styleName("name")}>{name}</h3>
          {days.length > 0 && (
            <div {...styleName("date")}>
              <Icon name="far fa-clock" />
              {[...new Set(days)].join(" - ")}
            </div>
          )}
          {location && (
            <div {...styleName("location")}>
              <Icon name="far fa-map-marker-alt" />
              {location}
            </div>
          )}
        </div>
        <i {...styleName("arrow", "fal fa-angle-right")} aria-hidden />
      </LinkToEvent>
    </li>
  );
}
