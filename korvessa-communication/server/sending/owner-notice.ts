import { getCollection } from "korvessa-platform/collection/registry";
import { outbox } from "korvessa-platform/jobs/outbox";
import { OWNER_NOTICE, ownerNoticeSchema } from "korvessa-collections/collections/users/owner";
import { sendNotice } from "korvessa-communication/server/sending/notice";
import { personalLink } from "korvessa-communication/server/sending/personal-links";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { getEmailAddress } from "korvessa-utilities/lib/accounts/users";

type Letter = Readonly<{ subject: string; text: string }>;

/** Whoever had signed up themselves would else stand before a password that is wrong all of a sudden. */
const tell = (event: string): Letter => ({
  subject: "Please sign in anew: your password no longer works",
  text: `You take part in ${event}. Somebody had signed up with your e-mail address, without showing that it is theirs. If it was you, you only have to come in anew: so that nobody else has what is meant for you, the password from then no longer works. The button opens ${event} without one, and "Forgot your password?" on the page to sign in sets another.`,
});

const ask = (event: string): Letter => ({
  subject: `Please confirm your e-mail address for ${event}`,
  text: `You take part in ${event}, and somebody has just signed in there with your e-mail address and a password. If it was you, please press the button in the same browser: it opens ${event}, and from then on your password does so too. If it was not you, nobody has got in. "Forgot your password?" on the page to sign in sets one that only you know.`,
});

outbox.define(OWNER_NOTICE, {
  run: async (data, { _id: id }) => {
    const { userId, communityId, isQuestion } = ownerNoticeSchema.parse(data);
    const user = getCollection(COLLECTIONS_NAMES.USERS).findOne(userId);
    const community = getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne(communityId);
    const address = getEmailAddress(user);
    if (!user || !community || !address) return;
    const letter = (isQuestion ? ask : tell)(community.name ?? "the event");
    const link = personalLink({ userId, community, address }, { kind: "signIn" });
    await sendNotice({ id, community, user, address, ...letter, link });
  },
});
