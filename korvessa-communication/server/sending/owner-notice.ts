/*
 * Loading this module registers the outbox handler for owner notices. An entry holds just ids, so
 * user, community and address are read when it runs, and the mail goes to the address the account
 * has then.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { outbox } from "korvessa-platform/jobs/outbox";
import { OWNER_NOTICE, ownerNoticeSchema } from "korvessa-collections/collections/users/owner";
import { sendNotice } from "korvessa-communication/server/sending/notice";
import { personalLink } from "korvessa-communication/server/sending/personal-links";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { getEmailAddress } from "korvessa-utilities/lib/accounts/users";

const question = (event: string) => ({
  subject: `Please confirm your e-mail address for ${event}`,
  text: `Something in ${event} waits for you alone, and somebody has signed up with your e-mail address and a password. Was it you? Then press the button in the browser in which you sign in: everything is as before, and your password goes on. If it was not you, the button lets you in all the same, and nobody else. There you can choose a password that only you know.`,
});

outbox.define(OWNER_NOTICE, {
  run: async (data, { _id: id }) => {
    const { userId, communityId } = ownerNoticeSchema.parse(data);
    const user = getCollection(COLLECTIONS_NAMES.USERS).findOne(userId);
    const community = getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne(communityId);
    const address = getEmailAddress(user);
    // With nobody to write to, the run ends without an error.
    if (!user || !community || !address) return;
    // Only a missing name is replaced; an empty one stays empty.
    const letter = question(community.name ?? "the event");
    // Without a target the link leads to the app. It signs in to this community alone, for 14
    // days, and each run creates a new token.
    const link = personalLink({ userId, community, address }, { kind: "signIn" });
    await sendNotice({ id, community, user, address, ...letter, link });
  },
});
