import { table, valuesOf, type ValueOf } from "../table";

/** The ways in which a campaign reaches people. */
export const MODALITY = table({
  EMAIL: "email",
  PUSH_NOTIFICATION: "push",
  NOTIFICATION: "notification",
  BULLETIN: "bulletin",
});

export type Modality = ValueOf<typeof MODALITY>;

export const MODALITY_VALUES = valuesOf<Modality>(MODALITY);

type SentContent = Readonly<{
  subject?: string;
  summary?: string;
  content?: string;
  imageUrl?: string;
}>;

/** What the record of one campaign sent to one person says about it. */
export type SentCampaign = Readonly<{
  emailSent?: boolean;
  pushSent?: boolean;
  notificationSent?: boolean;
  bulletinSent?: boolean;
  sentEmailContent?: SentContent;
  /** In-app notifications show the same short text. */
  sentPushNotificationContent?: SentContent;
  sentBulletinContent?: SentContent;
}>;

/** A modality's default heading of a campaigns gallery, and the flag that says that it was sent. */
export const MODALITY_CONFIG = table({
  [MODALITY.EMAIL]: { heading: "Emails", sentField: "emailSent" },
  [MODALITY.PUSH_NOTIFICATION]: { heading: "Push Notifications", sentField: "pushSent" },
  [MODALITY.NOTIFICATION]: { heading: "Notifications", sentField: "notificationSent" },
  [MODALITY.BULLETIN]: { heading: "Bulletins", sentField: "bulletinSent" },
});

/** Marks what was sent as a bulletin, whatever icon the campaign has. */
export const BULLETIN_ICON = "fas fa-thumbtack";

export const hasBulletinModality = (modalities: readonly string[] = []): boolean =>
  modalities.includes(MODALITY.BULLETIN);

export const getModalitiesFromSentState = (campaignRunLog: SentCampaign): Modality[] =>
  MODALITY_VALUES.filter((modality) => campaignRunLog[MODALITY_CONFIG[modality].sentField]);

/** Selects the run logs that were sent in at least one of the modalities, or in none of them. */
export function getSentStateOfModalities(
  modalities: readonly Modality[],
  isSent: boolean,
): Readonly<Record<string, unknown>> {
  const fields = modalities.map((modality) => MODALITY_CONFIG[modality].sentField);
  if (!isSent) return Object.fromEntries(fields.map((field) => [field, { $ne: true }]));
  if (fields.length === 0) return { _id: { $in: [] } };
  return { $or: fields.map((field) => ({ [field]: true })) };
}

export type CampaignContent = SentContent &
  Readonly<{
    longFormSubject?: string;
    longFormContent?: string;
    shortFormSubject?: string;
    shortFormContent?: string;
  }>;

/** Cards have little room, so they take the e-mail only when nothing shorter was sent. */
const SHORTEST_FIRST = [
  MODALITY.BULLETIN,
  MODALITY.NOTIFICATION,
  MODALITY.PUSH_NOTIFICATION,
  MODALITY.EMAIL,
] as const;

/** A page that shows the campaign itself takes the fullest text. */
const FULLEST_FIRST = [MODALITY.BULLETIN, MODALITY.EMAIL, MODALITY.PUSH_NOTIFICATION] as const;

/**
 * The texts of a sent campaign: its long form (the e-mail), its short form (the notification), and the one
 * that stands for it in the given modalities, or altogether when none are given.
 */
export function getCampaignContent({
  campaignRunLog,
  modalities,
}: {
  campaignRunLog: SentCampaign;
  modalities?: readonly string[];
}): CampaignContent {
  const { sentEmailContent: long, sentPushNotificationContent, sentBulletinContent } = campaignRunLog;
  const short = sentPushNotificationContent ?? sentBulletinContent;
  const sent = {
    [MODALITY.EMAIL]: long,
    [MODALITY.PUSH_NOTIFICATION]: short,
    [MODALITY.NOTIFICATION]: short,
    [MODALITY.BULLETIN]: sentBulletinContent,
  };
  const candidates = modalities?.length
    ? SHORTEST_FIRST.filter((modality) => modalities.includes(modality))
    : FULLEST_FIRST;
  const chosen = candidates.map((modality) => sent[modality]).find((content) => content !== undefined);
  return {
    ...chosen,
    longFormSubject: long?.subject,
    longFormContent: long?.content,
    shortFormSubject: short?.subject,
    shortFormContent: short?.content,
  };
}

const CARD_TEXT_LENGTH = 150;

/** A cut may leave half of a symbol, or a blank, at the end. */
const SPLIT_OR_BLANK = /[\uD800-\uDBFF]$|\s+$/;

/** A campaign's text as a card shows it. */
export const sliceCampaignContent = (content = ""): string =>
  content.length > CARD_TEXT_LENGTH
    ? `${content.slice(0, CARD_TEXT_LENGTH).replace(SPLIT_OR_BLANK, "")}...`
    : content;
