/*
 * Holds the words of the messages that the system sends by itself, and turns them into campaign
 * documents for a community. Small functions make the entries that resemble each other,
 * `TEMPLATES` gathers them, and `build` gives each one an id, a community and a layout. `{{ … }}`
 * tags pass through as plain text, to be filled in later. Nothing is stored here: callers get the
 * documents and insert them, and must pass layouts that include the standard one.
 */
import type { NewDocument } from "korvessa-platform/collection/collection";
import { randomId } from "korvessa-platform/random";
import { textOf } from "korvessa-utilities/common/operation";
import { autoSchedulerCompletionTemplate } from "korvessa-utilities/constants/community-feature-hooks";
import { AUTH_LINK_TARGETS } from "korvessa-utilities/constants/communication/auth-link-targets";
import { CAMPAIGN_STATUS } from "korvessa-utilities/constants/communication/campaign-status";
import { CAMPAIGN_TEMPLATE_TAGS } from "korvessa-utilities/constants/communication/campaign-template-tags";
import { CONTENT_LAYOUT_NAMES } from "korvessa-utilities/constants/communication/content-layout-names";
import {
  MESSAGE_CATEGORY,
  type MessageCategory,
} from "korvessa-utilities/constants/communication/message-category";
import { MODALITY, type Modality } from "korvessa-utilities/constants/communication/modality";
import {
  SYSTEM_CAMPAIGNS,
  type SystemCampaignName,
} from "korvessa-utilities/constants/communication/system-campaigns";
import { TYPES } from "korvessa-utilities/constants/notifications";
import { ROUTE_TYPES } from "korvessa-utilities/constants/routes";

/**
 * The text for places with no room for an e-mail; it becomes `shortFormContent`.
 */
type Short = Readonly<{ subject: string; content: string }>;

/**
 * A message before it belongs to a community. It has no ids, so one entry serves every community.
 */
type Template = Readonly<{
  /**
   * Also the key by which set-up tells whether a community has had this template, so a new name
   * counts as a new message.
   */
  name: SystemCampaignName;
  messageCategory: MessageCategory;
  /**
   * Both texts are required whatever stands here: a message without e-mail still has `paragraphs`,
   * and one with e-mail alone still has `short`.
   */
  modalities: readonly Modality[];
  subject: string;
  /** The e-mail's text, one entry for each paragraph, with what stands below it. */
  paragraphs: readonly string[];
  /**
   * Finished markup, put after the last paragraph as it is. It does not go through `paragraph`, so
   * it must bring its own element.
   */
  action?: string;
  short: Short;
  /** Where notifications lead. */
  customUrl?: string;
}>;

const { EMAIL, NOTIFICATION, PUSH_NOTIFICATION } = MODALITY;
/**
 * Many templates share this one array. `build` copies it, so that a change to one document cannot
 * reach the others.
 */
const EVERYWHERE = [EMAIL, NOTIFICATION, PUSH_NOTIFICATION];

/**
 * Takes a key of the table rather than the tag's text, so a misspelt key fails to compile. Tags
 * written out by hand in the texts below have no such check.
 */
const tag = (key: keyof typeof CAMPAIGN_TEMPLATE_TAGS): string => `{{ ${CAMPAIGN_TEMPLATE_TAGS[key]} }}`;

/**
 * These are strings with a tag inside, made once on loading. They hold no community's name or
 * meeting, which is why they can stand in texts shared by all.
 */
const COMMUNITY = tag("COMMUNITY_NAME");
const MEETING = tag("MEETING_NAME");
const STARTS_AT = tag("MEETING_STARTS_AT");
const MESSAGE_URL = tag("MESSAGE_URL");

const { APP_HOST, ADMIN_HOST } = AUTH_LINK_TARGETS;
/**
 * It names no meeting: the element is the same in each message that uses it.
 */
const MEETING_REQUEST = "<p-private-meeting-request></p-private-meeting-request>";

/** Opens the event, or its administration, as the reader. `target` is one of `AUTH_LINK_TARGETS`. */
export const signInButton = (target: string, label: string): string =>
  `<p-auth-link-button class="campaign-button" linkto="${target}">${label}</p-auth-link-button>`;
/**
 * The address goes into the attribute unescaped. The callers here pass tags, not finished
 * addresses.
 */
const linkButton = (address: string, label: string): string =>
  `<p-link-button href="${address}">${label}</p-link-button>`;

/** In the form in which the editor keeps a paragraph of an e-mail. */
export const paragraph = (text: string): string =>
  `<mj-text><p class="paragraph-node normal-paragraph-node" data-subtype="normal" style="text-align:left">${text}</p></mj-text>`;

/**
 * Shared by the sign-in messages of the app and of the administration, whose e-mails differ.
 */
const SIGN_IN_NOTICE: Short = {
  subject: "Sign in Link",
  content: "You can use this link to sign in to the {{ community_name }} app.",
};

/**
 * For comments and replies in conversations, which differ only in name and subject. The button and
 * the notification lead to the same address.
 */
const publicMessage = (name: SystemCampaignName, subject: string): Template => ({
  name,
  messageCategory: MESSAGE_CATEGORY.MESSAGE_NOTIFICATION,
  modalities: EVERYWHERE,
  subject,
  paragraphs: [
    `${tag("MESSAGE_AUTHOR")} added the following comment to a conversation you are following: ${tag("MESSAGE_BODY")}`,
  ],
  action: linkButton(MESSAGE_URL, "View and Reply"),
  short: { subject, content: `${tag("MESSAGE_AUTHOR")}: ${tag("MESSAGE_BODY")}` },
  customUrl: MESSAGE_URL,
});

/**
 * Unlike `publicMessage` it leaves out NOTIFICATION, and its button carries a path to open after
 * signing in instead of a full address.
 */
const privateMessage = (name: SystemCampaignName, subject: string): Template => ({
  name,
  messageCategory: MESSAGE_CATEGORY.MESSAGE_NOTIFICATION,
  modalities: [EMAIL, PUSH_NOTIFICATION],
  subject,
  paragraphs: [`${tag("MESSAGE_AUTHOR")} sent you the following private message: ${tag("MESSAGE_BODY")}`],
  action: `<p-auth-link-button pathTo="${tag("MESSAGE_PATH")}">View and Reply</p-auth-link-button>`,
  short: { subject, content: `${tag("MESSAGE_AUTHOR")}: ${tag("MESSAGE_BODY")}` },
  customUrl: MESSAGE_URL,
});

/** What members of a private meeting hear of it. */
const privateMeeting = (
  name: SystemCampaignName,
  subject: string,
  shortSubject: string,
  sentence: string,
  messageCategory: MessageCategory = MESSAGE_CATEGORY.PRIVATE_MEETING_NOTIFICATION,
): Template => ({
  name,
  messageCategory,
  modalities: EVERYWHERE,
  subject: `[${COMMUNITY}] ${subject}`,
  paragraphs: [`${sentence} at ${COMMUNITY}:`],
  action: MEETING_REQUEST,
  short: { subject: `${shortSubject} at ${COMMUNITY}`, content: `${sentence} at ${COMMUNITY}` },
});

/**
 * Public and private meetings share these words, and the category tells them apart. The sentence
 * is used twice: in the e-mail it ends "has been canceled at {{ … }}:", with a colon because the
 * meeting's element follows, and in the short text without one.
 */
const canceledMeeting = (name: SystemCampaignName, messageCategory: MessageCategory): Template =>
  privateMeeting(
    name,
    `Meeting canceled: ${MEETING}`,
    "Meeting canceled",
    `${MEETING} has been canceled`,
    messageCategory,
  );

/**
 * Has no e-mail among its modalities, and so no button; the address is reached through
 * `customUrl`.
 */
const missedCall = (name: SystemCampaignName, subject: string): Template => ({
  name,
  messageCategory: MESSAGE_CATEGORY.TALK_NOW_MISSED_CALL_NOTIFICATION,
  modalities: [NOTIFICATION, PUSH_NOTIFICATION],
  subject,
  paragraphs: [`You have missed <b>Talk Now</b> call from ${tag("TALK_NOW_CALLER")}`],
  short: { subject, content: `Missed call from ${tag("TALK_NOW_CALLER")}` },
  customUrl: MESSAGE_URL,
});

/** A notice whose short form says what the e-mail says. */
const notice = (
  fields: Readonly<{
    name: SystemCampaignName;
    messageCategory: MessageCategory;
    subject: string;
    /**
     * Plain text for both forms: `paragraph` wraps it for the e-mail, and the short form takes it
     * bare. Markup in it would therefore show up in the short form too.
     */
    text: string;
    /**
     * Reaches the e-mail alone. As there is no `customUrl` among these fields, a notice gets no
     * `notificationData`, even when it has a button.
     */
    action?: string;
  }>,
): Template => {
  // `text` is taken out here because a template has no such field; the rest is passed on
  // unchanged.
  const { text, ...others } = fields;
  const short = { subject: others.subject, content: text };
  return { ...others, modalities: EVERYWHERE, paragraphs: [text], short };
};

/**
 * Serves as subject and as sentence of the same message, so both always say the same.
 */
const MEMBER_ANSWER = `${tag("MEETING_MEMBER")} has ${tag("MEETING_MEMBER_STATUS")} your meeting`;
const COMPANY = `${MEETING} with ${tag("MEETING_OTHER_MEMBERS")}`;

/**
 * Stands apart from the list because it is used twice: within `TEMPLATES`, and alone by
 * `buildAutoSchedulerCompletionTemplate`.
 */
const AUTO_SCHEDULER_COMPLETION = notice({
  name: SYSTEM_CAMPAIGNS.SEND_AUTOSCHEDULER_COMPLETION_NOTIFICATION,
  messageCategory: MESSAGE_CATEGORY.ADMIN_REMINDER,
  subject: `Auto Scheduler has finished running for ${COMMUNITY}`,
  text: `Auto Scheduler has finished running for ${COMMUNITY}. The results are now available in the administration.`,
});

/**
 * Adding an entry is enough to bring a message to older communities: their record lacks its name,
 * so the next set-up inserts it. Each name must occur once, since set-up does not compare new
 * templates with each other.
 */
const TEMPLATES: readonly Template[] = [
  {
    name: SYSTEM_CAMPAIGNS.SEND_APP_PASSWORD_RESET_LINK,
    messageCategory: MESSAGE_CATEGORY.PASSWORD_RESET_LINK_MESSAGE,
    modalities: [EMAIL],
    subject: "Password reset Link",
    paragraphs: [
      "Somebody has asked for a link to reset your password for {{ community_name }}. Use the button on your computer or phone to choose a new one. If it was not you, just leave this message alone.",
    ],
    action: `<p-password-reset-link-button class="campaign-button" linkto="${APP_HOST}">Reset password on {{ community_name }}</p-password-reset-link-button>`,
    short: {
      subject: "Reset password Link",
      content: "You can use this link to reset your password on the {{ community_name }} app.",
    },
    customUrl: "{{app_auth_url}}",
  },
  {
    name: SYSTEM_CAMPAIGNS.SEND_APP_SIGNIN_LINK,
    messageCategory: MESSAGE_CATEGORY.AUTH_LINK_MESSAGE,
    modalities: [EMAIL],
    subject: "Sign in Link",
    paragraphs: [
      "Somebody has asked for a link to your account at {{ community_name }}. Use the button on your computer or phone to open it. If it was not you, just leave this message alone.",
    ],
    action: signInButton(APP_HOST, "Sign in to {{ community_name }}"),
    short: SIGN_IN_NOTICE,
    customUrl: "{{app_auth_url}}",
  },
  {
    name: SYSTEM_CAMPAIGNS.SEND_ADMIN_SIGNIN_LINK,
    messageCategory: MESSAGE_CATEGORY.AUTH_LINK_MESSAGE,
    modalities: [EMAIL],
    subject: "Signin Link",
    paragraphs: ["Hello!", "<br/>", "Click the button to sign in to the community."],
    action: signInButton(ADMIN_HOST, "Sign in to {{ community_name }} app"),
    short: SIGN_IN_NOTICE,
    customUrl: "{{admin_auth_url}}",
  },
  {
    name: SYSTEM_CAMPAIGNS.SEND_ADMIN_WELCOME,
    messageCategory: MESSAGE_CATEGORY.ADMIN_REMINDER,
    modalities: [EMAIL],
    subject: `Welcome to the team of ${COMMUNITY}`,
    paragraphs: [
      `You are now an administrator of ${COMMUNITY}. The button takes you to the pages from which you look after it.`,
    ],
    action: signInButton(ADMIN_HOST, "Go to the administration"),
    short: {
      subject: `Welcome to the team of ${COMMUNITY}`,
      content: `You are now an administrator of ${COMMUNITY}.`,
    },
  },
  notice({
    name: SYSTEM_CAMPAIGNS.SEND_ADMIN_MANY_LEADS,
    messageCategory: MESSAGE_CATEGORY.ADMIN_REMINDER,
    subject: `A hundred new leads in a few hours at ${COMMUNITY}`,
    text: "An exhibitor's booth has scanned the badges of a hundred new leads in a few hours. If it is not that busy, somebody there may be trying one number after the other to get addresses.",
    action: linkButton(MESSAGE_URL, "See who it is"),
  }),
  {
    name: SYSTEM_CAMPAIGNS.SEND_ADMIN_END_OF_EVENT_SURVEY,
    messageCategory: MESSAGE_CATEGORY.ADMIN_REMINDER,
    modalities: [EMAIL],
    subject: `How was ${COMMUNITY}?`,
    paragraphs: [
      `${COMMUNITY} is over. What went well, and what should be better next time? We would like to hear it from you.`,
    ],
    action: linkButton(MESSAGE_URL, "Tell us"),
    short: {
      subject: `How was ${COMMUNITY}?`,
      content: `${COMMUNITY} is over. Tell us what went well, and what should be better next time.`,
    },
    customUrl: MESSAGE_URL,
  },
  publicMessage(
    SYSTEM_CAMPAIGNS.SEND_PUBLIC_MESSAGE_NOTIFICATION,
    `New comment in a conversation at ${COMMUNITY}`,
  ),
  publicMessage(
    SYSTEM_CAMPAIGNS.SEND_PUBLIC_MESSAGE_REPLY_NOTIFICATION,
    `New reply in a conversation at ${COMMUNITY}`,
  ),
  privateMessage(
    SYSTEM_CAMPAIGNS.SEND_PRIVATE_MESSAGE_NOTIFICATION,
    `New private message from ${tag("MESSAGE_AUTHOR")}`,
  ),
  privateMessage(
    SYSTEM_CAMPAIGNS.SEND_PRIVATE_MESSAGE_REPLY_NOTIFICATION,
    `${tag("MESSAGE_AUTHOR")} has replied to you`,
  ),
  canceledMeeting(
    SYSTEM_CAMPAIGNS.SEND_PUBLIC_MEETING_CANCELED_NOTIFICATION,
    MESSAGE_CATEGORY.PUBLIC_MEETING_NOTIFICATION,
  ),
  canceledMeeting(
    SYSTEM_CAMPAIGNS.SEND_PRIVATE_MEETING_CANCELED_NOTIFICATION,
    MESSAGE_CATEGORY.PRIVATE_MEETING_NOTIFICATION,
  ),
  // The others may still meet.
  privateMeeting(
    SYSTEM_CAMPAIGNS.SEND_PRIVATE_MEETING_TAKEN_OFF_NOTIFICATION,
    `Meeting canceled for you: ${MEETING}`,
    "Meeting canceled for you",
    `Your place in ${MEETING} has been canceled`,
  ),
  privateMeeting(
    SYSTEM_CAMPAIGNS.SEND_PRIVATE_MEETING_NOTIFICATION,
    `New meeting request from ${tag("MEETING_REQUESTOR")}`,
    "Meeting invitation",
    `${tag("MEETING_REQUESTOR")} requested a meeting with you`,
  ),
  privateMeeting(
    SYSTEM_CAMPAIGNS.SEND_ANONYMOUS_PRIVATE_MEETING_NOTIFICATION,
    "New meeting request",
    "Meeting invitation",
    "You have a new meeting request",
  ),
  privateMeeting(
    SYSTEM_CAMPAIGNS.SEND_PRIVATE_MEETING_CHANGED_NOTIFICATION,
    `Meeting changed: ${MEETING}`,
    "Meeting changed",
    `${MEETING} has been changed`,
  ),
  privateMeeting(
    SYSTEM_CAMPAIGNS.SEND_PRIVATE_MEETING_MEMBERSHIP_CHANGED_NOTIFICATION,
    `Meeting Update: ${MEMBER_ANSWER}`,
    "Meeting updated",
    MEMBER_ANSWER,
  ),
  notice({
    name: SYSTEM_CAMPAIGNS.SEND_LEAD_NOTIFICATION,
    messageCategory: MESSAGE_CATEGORY.LEAD_NOTIFICATION,
    subject: `You have a new lead at ${COMMUNITY}`,
    text: `Somebody at ${COMMUNITY} would like to hear from your organization.`,
    action: linkButton(MESSAGE_URL, "See your leads"),
  }),
  notice({
    name: SYSTEM_CAMPAIGNS.SEND_PUBLIC_MEETING_REMINDER_NOTIFICATION,
    messageCategory: MESSAGE_CATEGORY.MEETING_REMINDER,
    subject: `${MEETING} starts at ${STARTS_AT}`,
    text: `Reminder: ${MEETING} starting at ${STARTS_AT}`,
    action: linkButton(tag("MEETING_URL"), "Go to meeting"),
  }),
  notice({
    name: SYSTEM_CAMPAIGNS.SEND_PRIVATE_MEETING_REMINDER_NOTIFICATION,
    messageCategory: MESSAGE_CATEGORY.MEETING_REMINDER,
    subject: `${COMPANY} starts at ${STARTS_AT} ${tag("MEETING_LOCATION")}`,
    text: `Reminder: ${COMPANY} is starting at ${STARTS_AT} ${tag("MEETING_LOCATION")}`,
  }),
  AUTO_SCHEDULER_COMPLETION,
  missedCall(SYSTEM_CAMPAIGNS.SEND_TALK_NOW_MISSED_CALL_NOTIFICATION, "Missed Talk Now call"),
];

/**
 * Set-up writes this list into a community's record as what it has had, so it must come from the
 * same entries that are built.
 */
export const TEMPLATES_NAMES: readonly string[] = TEMPLATES.map(({ name }) => name);

/** Markup may be written on several lines; it is kept on one. */
export const cleanString = (text?: string | null): string => (text ?? "").replace(/[\n\t]/g, "").trim();

/**
 * Nothing is assumed about a layout's shape; its fields are read through `textOf`.
 */
type Layouts = readonly unknown[];

/**
 * Finds the layout that all system templates refer to. It throws when there is none, or when it
 * has no id, rather than let templates point to nothing.
 */
function standardLayoutId(layouts: Layouts): string {
  const standard = layouts.find(
    (layout) => textOf(layout, "name") === CONTENT_LAYOUT_NAMES.STANDARD_CAMPAIGN,
  );
  const id = textOf(standard, "_id");
  if (!id) throw new Error(`The community has no content layout "${CONTENT_LAYOUT_NAMES.STANDARD_CAMPAIGN}"`);
  return id;
}

/**
 * Makes the document for one community. Paragraphs are wrapped one by one and joined with nothing
 * between them: the administration's sign-in message has three, so its content is three `mj-text`
 * blocks and then the button.
 */
function build(template: Template, communityId: string, contentLayoutId: string) {
  // Without the default, a template with no button would end in the word "undefined".
  const { name, messageCategory, modalities, subject, paragraphs, action = "", short, customUrl } = template;
  // Made in any case, but used below only when there is a `customUrl`; otherwise the document has
  // no `notificationData` at all.
  const route = { type: ROUTE_TYPES.CUSTOM_URL, customUrl };
  // The id is new at each call, so building twice gives different documents. Whoever inserts them
  // must first check what is there, by name.
  return {
    _id: randomId(),
    communityId,
    name,
    messageCategory,
    isSystem: true,
    status: CAMPAIGN_STATUS.TEMPLATE,
    modalities: [...modalities],
    longFormContent: { subject, content: `${paragraphs.map(paragraph).join("")}${action}` },
    shortFormContent: { ...short },
    ...(customUrl && { notificationData: { type: TYPES.ENCODED_ROUTE, route } }),
    contentLayoutId,
  } satisfies NewDocument;
}

/** What a community's messages on the system's own account begin as. The community may change their words. */
export function buildSystemTemplates(communityId: string, contentLayouts: Layouts) {
  // Looked up once, before any template is built, so a missing layout fails the whole call and not
  // half of it.
  const contentLayoutId = standardLayoutId(contentLayouts);
  return TEMPLATES.map((template) => {
    // Only the two contents are cleaned; subjects stay as written. Line breaks and tabs go without
    // a space in their place, so "a", a line break and "b" become "ab": words on separate lines
    // need a space of their own.
    const { longFormContent, shortFormContent, ...others } = build(template, communityId, contentLayoutId);
    return {
      ...others,
      longFormContent: { ...longFormContent, content: cleanString(longFormContent.content) },
      shortFormContent: { ...shortFormContent, content: cleanString(shortFormContent.content) },
    };
  });
}

/** For communities from before there was automatic scheduling. */
export const buildAutoSchedulerCompletionTemplate = (communityId: string, contentLayouts: Layouts) =>
  build(AUTO_SCHEDULER_COMPLETION, communityId, standardLayoutId(contentLayouts));

// Runs on import: code that asks for this hook needs this module loaded first.
autoSchedulerCompletionTemplate.provide(buildAutoSchedulerCompletionTemplate);
