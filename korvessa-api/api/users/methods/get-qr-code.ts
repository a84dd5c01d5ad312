import { updateLoginQrCodeUrl } from "korvessa-collections/collections/users/hooks";
import { scoped } from "korvessa-api/utils/methods";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import { getCollection } from "korvessa-platform/collection/registry";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** Many sign up months before their event. Whoever looks at a code that ends within this time gets another one. */
const RENEWED_BEFORE = 60 * 24 * 60 * 60 * 1000;

type Codes = Readonly<{ qrCodeUrl: string | undefined; loginQrCode: string | undefined }>;

/**
 * The pictures of the caller's own codes. Whoever photographs the second one can sign in as them, in all events of the
 * account: who has signed in for one event alone does not get it.
 */
export const getQrCode = new ValidatedMethod<unknown, Codes | null>({
  name: "users.getQrCode",
  validate: null,
  authorizable: { loggedInOnly: true },
  isRead: true,
  mixins: [scoped],
  run() {
    if (this.isSimulation || !this.userId) return null;
    const { qrCodeUrl, loginQrCode, loginQrCodeExpiresAt } =
      getCollection(COLLECTIONS_NAMES.USERS).findOne(this.userId, {
        fields: { qrCodeUrl: 1, loginQrCode: 1, loginQrCodeExpiresAt: 1 },
      }) ?? {};
    if (!loginQrCode || this.realm !== undefined) return { qrCodeUrl, loginQrCode: undefined };
    const now = Date.now();
    const timeLeft = Number(loginQrCodeExpiresAt ?? now) - now;
    const community = getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne(this.communityId ?? null);
    if (timeLeft < RENEWED_BEFORE && community) updateLoginQrCodeUrl(community, this.userId);
    return { qrCodeUrl, loginQrCode: timeLeft < 0 ? undefined : loginQrCode };
  },
});
