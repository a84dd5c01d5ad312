/*
 * Defines the outbox entry that tells a former sign-in address of the change. Its run checks the
 * stored data, looks up user and community afresh, and passes the text to `sendNotice` under the
 * entry's own id.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { outbox } from "korvessa-platform/jobs/outbox";
import { ADDRESS_NOTICE, addressNoticeSchema } from "korvessa-collections/collections/users/address-notice";
import { sendNotice } from "korvessa-communication/server/sending/notice";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const SUBJECT = "You sign in with another e-mail address now";

/** Goes to the address that somebody had until now: all other mails follow the new one. */
outbox.define(ADDRESS_NOTICE, {
  run: async (data, { _id: id }) => {
    const { userId, communityId, address } = addressNoticeSchema.parse(data);
    const user = getCollection(COLLECTIONS_NAMES.USERS).findOne(userId);
    const community = getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne(communityId);
    // When the user or the community is gone by now, the entry ends without a mail and without an
    // error.
    if (!user || !community) return;
    const text = `The e-mail address with which you sign in to ${community.name} was changed, and ${address} is no longer it. If it was not you, please write to the organisers at once.`;
    await sendNotice({ id, community, user, address, subject: SUBJECT, text });
  },
});
