/*
 * Turns a campaign into a card, from a notification, from the log of a campaign's run, or from
 * both. Texts stored on the notification take precedence; the log is consulted when they are
 * incomplete. The target is chosen separately, from the most specific source available, and
 * decides in turn about the new tab and the button. Without a title or description the result is
 * null, which callers must expect.
 */
import { createRoutableItem } from "korvessa-collections/models/routable-item";
import { isInternal } from "korvessa-ui/components/shared/app-link-helpers";
import type {
  CardModel,
  NotificationDocument,
} from "korvessa-ui/components/widgets/notifications/builders/card-model";
import { openAction, toPath } from "korvessa-ui/components/widgets/notifications/builders/texts";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { stripMjml } from "korvessa-utilities/common/strip-mjml";
import { getNavigationUrlForCampaign } from "korvessa-utilities/constants/communication/campaigns";
import {
  BULLETIN_ICON,
  getCampaignContent,
  getModalitiesFromSentState,
  hasBulletinModality,
  sliceCampaignContent,
} from "korvessa-utilities/constants/communication/modality";
import { NOTIFICATION_ACTIONS, TYPES } from "korvessa-utilities/constants/notifications";
import { hasRouteFieldRequiredConfig } from "korvessa-utilities/constants/routes";

/**
 * Everything is optional, and with nothing given the result is null. A campaignRunLog passed in
 * spares the lookup through the notification.
 */
type Given = Readonly<{
  notification?: NotificationDocument | undefined;
  campaignRunLog?: RecordIn<"communication-campaignRunLogs"> | null | undefined;
  /** The way on which the campaign came, where only that one counts. */
  modality?: string | undefined;
}>;

/**
 * Stays undefined without an id, so no address is built around a missing one.
 */
const pageOf = (campaignRunLogId: string | undefined): string | undefined =>
  campaignRunLogId && getNavigationUrlForCampaign({ campaignRunLogId });

/** What the organisers have sent. Without a subject or a text there is no card. */
export function campaignsBuilder({ notification, campaignRunLog, modality }: Given): CardModel | null {
  const { campaignData, type = TYPES.CAMPAIGN } = notification ?? {};
  // Lists and pop-ups have neither the campaign nor what was sent of it, but the notification says where it leads.
  const storedTarget = notification?.navigationUrl ? toPath(notification.navigationUrl) : undefined;
  const runLog = campaignRunLog ?? notification?.getCampaignRunLog() ?? undefined;
  const route = notification?.getCampaign()?.notificationData?.route;
  // A route that lacks its required settings is ignored, so the card falls back to the next target
  // instead of a broken path.
  const target =
    route && hasRouteFieldRequiredConfig(route) ? createRoutableItem(route).getPath() : undefined;
  const sent = runLog ? getModalitiesFromSentState(runLog) : [];
  // A given modality replaces the ones the log says were sent; it also decides which stored text
  // is read and whether the bulletin icon appears.
  const modalities: readonly string[] = modality ? [modality] : sent;

  // Title and content count only as a pair: with one missing, both come from the log, so texts of
  // two sources are not mixed.
  const own = campaignData?.title && campaignData.content ? campaignData : undefined;
  const stored = !own && runLog ? getCampaignContent({ campaignRunLog: runLog, modalities }) : undefined;
  const title = own?.title ?? stored?.subject;
  // The stored summary is tested with || so that an empty one gives way to the content; ?? would
  // keep it and the card would be lost below.
  const description = own ? sliceCampaignContent(stripMjml(own.content)) : stored?.summary || stored?.content;
  if (!title || !description) return null;

  // The campaign's own route comes first, then the address on the notification, then the
  // campaign's page. With "/maps" stored and no route, the card leads to "/maps" although a run
  // log id is there.
  const redirectTo = target ?? storedTarget ?? pageOf(runLog?._id ?? campaignData?.campaignRunLogId);
  const { ctaLabel, icon, image } = campaignData ?? {};
  // Without a notification, as when only a log is given, the card counts as unread. The button
  // needs both a label and a target; otherwise the actions key is left out altogether.
  return {
    _id: notification?._id,
    type,
    createdAt: runLog?.completedAt ?? notification?.createdAt,
    title,
    description,
    icon: hasBulletinModality(modalities) ? BULLETIN_ICON : icon,
    image,
    redirectTo,
    redirectShouldOpenOnNewTab: redirectTo !== undefined && !isInternal(redirectTo),
    isUnread: !notification?.read,
    ...(ctaLabel &&
      redirectTo && { actions: [openAction(NOTIFICATION_ACTIONS.CUSTOM, ctaLabel, redirectTo)] }),
  };
}
