/*
 * Supplies the default headings of widgets, as fixed texts or, for campaign galleries, from the
 * configuration of their modality.
 */
import { MODALITY, MODALITY_CONFIG } from "korvessa-utilities/constants/communication/modality";
import type { Modality } from "korvessa-utilities/constants/communication/modality";

// What stands over widgets that have no heading of their own.

export const getDefaultUpcomingMeetingsWidgetHeading = (): string => "Upcoming Meetings";
export const getDefaultNotificationsHeading = (): string => "Notifications";
export const getDefaultMessageListHeading = (): string => "Discussion";

/**
 * Both defaults are needed: one serves a call without an argument, the other an object without a
 * modality. Either way the heading is that of BULLETIN.
 */
export const getDefaultCampaignGalleryHeading = ({
  modality = MODALITY.BULLETIN,
}: Readonly<{ modality?: Modality }> = {}): string => MODALITY_CONFIG[modality].heading;
