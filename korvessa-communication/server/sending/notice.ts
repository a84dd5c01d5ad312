/*
 * Sends a single mail about an account, outside any campaign. The text and an optional button go
 * into the community's campaign layout, whose tags are filled before the mail service gets an HTML
 * and a plain version. Communication preferences are not consulted here, and a failure to send
 * reaches the caller.
 */
import type Community from "korvessa-collections/models/communities/community";
import type User from "korvessa-collections/models/users/user";
import { fillTags } from "korvessa-communication/server/rendering/fill-tags";
import { PERSONAL_LINK_TAG, renderMail } from "korvessa-communication/server/rendering/render-mail";
import { senderOf } from "korvessa-communication/server/sending/letters";
import { hasMailServer, sendMail } from "korvessa-communication/server/services/mail-service";
import { contentLayoutForCampaigns } from "korvessa-communication/server/setup/content-layouts";
import { paragraph, signInButton } from "korvessa-communication/server/setup/system-templates";
import { AUTH_LINK_TARGETS } from "korvessa-utilities/constants/communication/auth-link-targets";
import { encode } from "korvessa-vendor/html-entities";

type Notice = Readonly<{
  id: string;
  community: Community;
  user: User;
  /**
   * Given apart from the user, since a notice can go to an address other than the account's
   * present one.
   */
  address: string;
  subject: string;
  text: string;
  /** Opens the event from a button. */
  link?: string;
}>;

/** Tells users of their account, whatever else they want to hear. Answers go to the event's organisers. */
export async function sendNotice({ community, user, link, ...notice }: Notice): Promise<void> {
  // The addresses of made up people may be somebody else's.
  if (user.isSample && hasMailServer()) return;
  const { id, address, subject, text } = notice;
  const { name = "" } = community;
  // The name stays a tag here and is filled in below, together with the layout's own tags.
  const button = link ? signInButton(AUTH_LINK_TARGETS.APP_HOST, "Open {{ name }}") : "";
  const layout = contentLayoutForCampaigns(community._id).content;
  // Tags other than the text and the link become the community's name, so "name" needs no case of
  // its own.
  const tags = (tag: string): string => {
    if (tag === "text") return text;
    return link && tag.startsWith(PERSONAL_LINK_TAG) ? link : name;
  };
  // Values are encoded for the HTML only; the plain version takes text and link as they are.
  await sendMail({
    id,
    sender: senderOf(community),
    to: { name: "", address },
    subject,
    html: fillTags(renderMail(layout, paragraph("{{ text }}") + button).html, tags, encode),
    text: link ? `${text}\n\n${link}` : text,
  });
}
