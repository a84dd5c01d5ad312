import { selfNamed } from "korvessa-utilities/constants/table";

/** What a member does and the statistics count. */
export const SystemEventType = selfNamed(
  "FILE_DOWNLOADED",
  "LINK_CLICK",
  "MEMBERSHIP_CHANGED",
  "MEMBERSHIP_CREATED",
  "PAGE_VIEW",
  "VIDEO_WATCHED",
  "BANNER_AD_CLICK",
  "BANNER_AD_VIEW",
  "REQUEST_INFO",
);
