import { getCollection } from "korvessa-platform/collection/registry";
import type Campaign from "korvessa-collections/models/communication/campaign";
import type CampaignRunLog from "korvessa-collections/models/communication/campaign-run-log";
import type Community from "korvessa-collections/models/communities/community";
import type Profile from "korvessa-collections/models/people/profile";
import { fillTags, type Tags } from "korvessa-communication/server/rendering/fill-tags";
import {
  CONTENT,
  type MailTemplate,
  PERSONAL_LINK_TAG,
  type PersonalLink,
  renderMail,
} from "korvessa-communication/server/rendering/render-mail";
import { personalLink, plainLink } from "korvessa-communication/server/sending/personal-links";
import { nameOf, type Subject } from "korvessa-communication/server/sending/subject";
import type { Mail } from "korvessa-communication/server/services/mail-service";
import { contentLayoutForCampaigns } from "korvessa-communication/server/setup/content-layouts";
import { isMadeUp } from "korvessa-utilities/common/no-reply";
import { memberOf, textOf } from "korvessa-utilities/common/operation";
import { decrypt } from "korvessa-utilities/common/secrets";
import stripHtml from "korvessa-utilities/common/strip-html";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { AUTH_LINK_TARGETS } from "korvessa-utilities/constants/communication/auth-link-targets";
import { CAMPAIGN_TEMPLATE_TAGS as TAGS } from "korvessa-utilities/constants/communication/campaign-template-tags";
import { getNavigationUrlForCampaign } from "korvessa-utilities/constants/communication/campaigns";
import { CONTENT_TYPE } from "korvessa-utilities/constants/communication/content-type";
import { sliceCampaignContent } from "korvessa-utilities/constants/communication/modality";
import { decode, encode } from "korvessa-vendor/html-entities";

/** Who gets a copy of a campaign. */
export type Reader = Readonly<{ log: CampaignRunLog; profile: Profile; userId: string }>;

/** A text as the app shows it afterwards. */
export type Content = Readonly<{ subject: string; summary: string; content: string; imageUrl?: string }>;

const { APP_HOST, ADMIN_HOST } = AUTH_LINK_TARGETS;

/** Links that other texts than e-mails may name. */
const LINK_TAGS: Readonly<Record<string, PersonalLink | undefined>> = {
  app_auth_url: { kind: "signIn", target: APP_HOST },
  admin_auth_url: { kind: "signIn", target: ADMIN_HOST },
};

/** A mail lies at no host of ours, so what leads to a path of the app has to name it. */
const BEFORE_PATH = /\s(?:href|src)\s*=\s*["'](?=\/(?!\/))/gi;

const LINK = /<a [^>]*?href="([^"]*)"[^>]*>(.*?)<\/a>/gs;

/** What a member has written in several paragraphs is read in lines of its own in an e-mail too. */
const encodeLines = (value: string): string => encode(value).replaceAll("\n", "<br/>");

/** An e-mail for those who read no HTML: links stand behind their texts. */
const toPlainText = (html: string): string => stripHtml(html.replace(LINK, "$2 ($1)"));

function longTextOf({ longFormContent: text }: Campaign): string {
  if (text?.useContent === CONTENT_TYPE.MJML) return text.mjmlContent ?? "";
  return (text?.useContent === CONTENT_TYPE.HTML ? text.htmlContent : text?.content) ?? "";
}

const chosen = (address: string | undefined): string | undefined =>
  address && !isMadeUp(address) ? address : undefined;

export const senderOf = ({ name = "", fromName, fromEmail, replyToEmail }: Community): Mail["sender"] => ({
  name: fromName || name,
  address: chosen(fromEmail),
  replyTo: chosen(replyToEmail),
});

/** Writes a campaign's texts for each of its readers. */
export class Letters {
  readonly #imageUrl: string | undefined;
  #mail: MailTemplate | undefined;

  constructor(
    readonly campaign: Campaign,
    readonly community: Community,
    readonly subject: Subject,
  ) {
    const { notificationImageId } = campaign;
    const images = getCollection(COLLECTIONS_NAMES.IMAGES);
    this.#imageUrl = notificationImageId ? images.findOne(notificationImageId)?.url : undefined;
  }

  /** The e-mail's markup is read once for all readers. */
  get #template(): MailTemplate {
    return (this.#mail ??= this.#render());
  }

  #render(): MailTemplate {
    const mail = renderMail(this.#layout(), longTextOf(this.campaign));
    const host = encode(this.community.appHost());
    return { ...mail, html: mail.html.replace(BEFORE_PATH, (start) => start + host) };
  }

  #layout(): string {
    const { contentLayoutId: _id, communityId } = this.campaign;
    const layouts = getCollection(COLLECTIONS_NAMES.COMMUNICATION_CONTENT_LAYOUTS);
    const content = layouts.findOne({ _id, communityId })?.content ?? "";
    return CONTENT.test(content) ? content : contentLayoutForCampaigns(communityId).content;
  }

  /** Where the campaign leads this reader: a path of the app, or an address elsewhere. */
  pathFor({ log }: Reader): string {
    return this.subject.path ?? getNavigationUrlForCampaign({ campaignRunLogId: log._id });
  }

  addressFor(reader: Reader): string {
    const path = this.pathFor(reader);
    return path.startsWith("/") ? this.community.appHost() + path : path;
  }

  #tagsFor(reader: Reader, toLink: (link: PersonalLink) => string): Tags {
    const { community, subject, campaign } = this;
    const own = memberOf(campaign.userData, reader.userId);
    const toOwnLink = ({ path: given = "", ...link }: PersonalLink): string => {
      const path = fillTags(given, tags);
      // Only our own pages know what to do with a sign-in, and nobody else may see it.
      return path === "" || path.startsWith("/") ? toLink({ ...link, path }) : path;
    };
    const tags: Tags = (name) => {
      if (name === TAGS.COMMUNITY_NAME) return community.name;
      if (name === TAGS.MESSAGE_PATH) return this.pathFor(reader);
      if (name === TAGS.MESSAGE_URL || name === TAGS.MEETING_URL) return this.addressFor(reader);
      if (name === TAGS.MEETING_OTHER_MEMBERS) return this.#othersThan(reader);
      const link = name.startsWith(PERSONAL_LINK_TAG)
        ? this.#template.links[Number(name.slice(PERSONAL_LINK_TAG.length))]
        : LINK_TAGS[name];
      return link ? toOwnLink(link) : (textOf(own, name) ?? textOf(subject.tags, name));
    };
    return tags;
  }

  #othersThan({ profile }: Reader): string {
    const others = this.subject.company?.filter(({ personId }) => personId !== profile.personId) ?? [];
    return others.map(nameOf).join(", ");
  }

  /** Nothing that is kept holds links that sign somebody in. */
  #plainTags(reader: Reader): Tags {
    return this.#tagsFor(reader, (link) => plainLink(this.community, link));
  }

  #subjectLine(text: string | undefined, tags: Tags): string {
    const line = fillTags(decode(text ?? ""), tags)
      .replace(/\s+/g, " ")
      .trim();
    return line || this.campaign.name;
  }

  #toContent(subject: string | undefined, text: string, tags: Tags, write = encode): Content {
    const content = fillTags(text, tags, write);
    return {
      subject: this.#subjectLine(subject, tags),
      summary: sliceCampaignContent(stripHtml(content)),
      content,
      ...(this.#imageUrl && { imageUrl: this.#imageUrl }),
    };
  }

  /** What notifications, push messages and bulletins say. */
  shortFor(reader: Reader): Content {
    const { subject, content = "" } = this.campaign.shortFormContent ?? {};
    return this.#toContent(subject, content, this.#plainTags(reader));
  }

  /** What the e-mail says, as it is kept: the app shows it, whatever its host is then. */
  longFor(reader: Reader): Content {
    const { subject } = this.campaign.longFormContent ?? {};
    const sent = this.#toContent(subject, this.#template.body, this.#plainTags(reader), encodeLines);
    return { ...sent, content: sent.content.replaceAll(`"${encode(this.community.appHost())}/`, '"/') };
  }

  /** The e-mail itself, with the reader's own links. */
  mailFor(reader: Reader, address: string): Mail {
    const { campaign, community } = this;
    const { userId, profile, log } = reader;
    const given = textOf(memberOf(campaign.userData, userId), "magicSigninLink");
    const tags = this.#tagsFor(reader, (link) =>
      given ? decrypt(given) : personalLink({ userId, community, address }, link),
    );
    const html = fillTags(this.#template.html, tags, encodeLines);
    return {
      id: log._id,
      sender: senderOf(community),
      to: { name: profile.getFullName(), address },
      subject: this.#subjectLine(campaign.longFormContent?.subject, tags),
      html,
      text: toPlainText(html),
    };
  }
}
