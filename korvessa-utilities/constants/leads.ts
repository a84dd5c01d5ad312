import { table } from "./table";

/** An active lead has sought contact; a passive one has only looked. */
export const LEAD_TYPES = table({ ACTIVE: { value: "ACTIVE" }, PASSIVE: { value: "PASSIVE" } });

export type LeadType = keyof typeof LEAD_TYPES;

export type LeadInteraction = Readonly<{
  value: string;
  label: string;
  /** The lead's counter of these interactions. */
  countField?: string;
  /** The person who acted is named after the label. */
  by?: true;
  /** Looking alone does not make a lead active. */
  passive?: true;
  icon?: string;
  /** A sentence for the lead's history, from the formatted date and what the lead wrote. */
  highlightedMessage?: (date: string, message?: string | null) => string;
}>;

/** What can happen between a lead and an organization. Interactions store the keys in `type`. */
export const LEAD_INTERACTIONS_TYPES = table({
  SCANNED: {
    value: "SCANNED",
    label: "Scanned by",
    countField: "scannedCount",
    by: true,
    icon: "fas fa-qrcode",
    highlightedMessage: (date) => `Had their QR CODE scanned on ${date}`,
  },
  SELF_SCANNED: {
    value: "SELF_SCANNED",
    label: "Lead self-Scanned",
    countField: "selfScannedCount",
    icon: "fas fa-qrcode",
    highlightedMessage: (date, message) =>
      `Self-scanned on ${date} ${message ? `with the message: ${message}` : "without a message."}`,
  },
  REQUEST: {
    value: "REQUEST",
    label: "Lead requested information",
    countField: "requestsCount",
    icon: "far fa-address-card",
    highlightedMessage: (date, message) =>
      `Left their card on ${date} ${message ? `with the message: "${message}"` : "without a message."}`,
  },
  TALK_NOW: {
    value: "TALK_NOW",
    label: "Lead requested Talk Now",
    countField: "talkNowCount",
    icon: "fas fa-phone",
    highlightedMessage: (date) => `Talked with staff on ${date}`,
  },
  VISIT: {
    value: "VISIT",
    label: "Lead visited organization details page",
    countField: "visitsCount",
    passive: true,
    icon: "far fa-circle",
  },
  CLICK: { value: "CLICK", label: "Clicks", countField: "clickCount", passive: true },
  VIDEO_VIEW: { value: "VIDEO_VIEW", label: "Video Views", countField: "videoViewsCount", passive: true },
  DOCUMENT_VIEW: {
    value: "DOCUMENT_VIEW",
    label: "Document Views",
    countField: "documentViewsCount",
    passive: true,
    icon: "far fa-circle",
  },
  EDIT: { value: "EDIT", label: "Notes edited by", by: true, icon: "far fa-circle" },
  ASSIGN_LEAD_TO: {
    value: "ASSIGN_LEAD_TO",
    label: "Assigned lead to",
    countField: "assignedToCount",
    by: true,
    icon: "far fa-circle",
  },
} as const satisfies Readonly<Record<string, LeadInteraction>>);

export type LeadInteractionType = keyof typeof LEAD_INTERACTIONS_TYPES;
