/*
 * Shows one event as a banner that links to it. When the event has no banner, or its banner fails
 * to load, the shared default takes its place and the name is written out beside it.
 */
import { Image } from "korvessa-ui/components/image/image";
import { LinkToEvent } from "korvessa-ui/components/widgets/event-picker/event-picker-link-to-event";
import type { EventItemProps } from "korvessa-ui/components/widgets/event-picker/event-picker-list-item";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import { DEFAULT_IMAGES } from "korvessa-utilities/constants/images";
import { useState } from "korvessa-vendor/react";

/** An event as its organisers' banner. The one that all others share does not say which event it is. */
export function EventPickerBannerItem({
  community,
  userId,
  styleName,
  id,
  innerRef,
  paginableRef,
}: EventItemProps) {
  // Holds the address that failed, not a mere flag: if the event gets another banner, the two
  // differ and the new one is tried.
  const [failedUrl, setFailedUrl] = useState<string>();
  const url = useTracker(() => community.eventPickerBannerImage()?.url, [community]);
  // Empty for a missing banner as for a failed one. The image's source, its alt text and the
  // written name all follow from this.
  const banner = url === failedUrl ? undefined : url;
  return (
    <li {...styleName("item")} id={id} ref={innerRef && paginableRef ? paginableRef(innerRef) : paginableRef}>
      <LinkToEvent communityToGo={community} userId={userId}>
        <Image
          {...styleName("banner")}
          src={banner || DEFAULT_IMAGES.EVENT_PICKER_BANNER.url}
          alt={banner ? community.name : ""}
          onError={() => setFailedUrl(banner)}
        />
        {!banner && <strong {...styleName("bannerName")}>{community.name}</strong>}
      </LinkToEvent>
    </li>
  );
}
