import { getCollection } from "korvessa-platform/collection/registry";
import { outbox } from "korvessa-platform/jobs/outbox";
import { ADDRESS_NOTICE, addressNoticeSchema } from "korvessa-collections/collections/users/address-notice";
import { fillTags } from "korvessa-communication/server/rendering/fill-tags";
import { renderMail } from "korvessa-communication/server/rendering/render-mail";
import { hasMailServer, sendMail } from "korvessa-communication/server/services/mail-service";
import { contentLayoutForCampaigns } from "korvessa-communication/server/setup/content-layouts";
import { paragraph } from "korvessa-communication/server/setup/system-templates";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { encode } from "korvessa-vendor/html-entities";

const SUBJECT = "You sign in with another e-mail address now";

/** Goes to the address that somebody had until now: all other mails follow the new one. */
outbox.define(ADDRESS_NOTICE, {
  run: async (data, { _id: id }) => {
    const { userId, communityId, address } = addressNoticeSchema.parse(data);
    const user = getCollection(COLLECTIONS_NAMES.USERS).findOne(userId);
    // The addresses of made up people may be somebody else's.
    if (!user || (user.isSample && hasMailServer())) return;
    const name = getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne(communityId)?.name ?? "";
    const text = `The e-mail address with which you sign in to ${name} was changed, and ${address} is no longer it. If it was not you, please write to the organisers at once.`;
    const { html } = renderMail(contentLayoutForCampaigns(communityId).content, paragraph("{{ text }}"));
    const tags = (tag: string): string => (tag === "text" ? text : name);
    await sendMail({
      id,
      sender: { name },
      to: { name: "", address },
      subject: SUBJECT,
      html: fillTags(html, tags, encode),
      text,
    });
  },
});
