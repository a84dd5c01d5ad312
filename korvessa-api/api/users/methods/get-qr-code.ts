import { scoped } from "korvessa-api/utils/methods";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import { getCollection } from "korvessa-platform/collection/registry";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

type Codes = Readonly<{ qrCodeUrl: string | undefined; loginQrCode: string | undefined }>;

/**
 * The pictures of the caller's own codes. Whoever photographs the second one can sign in as them, in all events of the
 * account: who has signed in for one event alone does not get it.
 */
export const getQrCode = new ValidatedMethod<unknown, Codes | null>({
  name: "users.getQrCode",
  validate: null,
  isRead: true,
  mixins: [scoped],
  run() {
    if (this.isSimulation || !this.userId) return null;
    const user = getCollection(COLLECTIONS_NAMES.USERS).findOne(this.userId, {
      fields: { qrCodeUrl: 1, loginQrCode: 1 },
    });
    return {
      qrCodeUrl: user?.qrCodeUrl,
      loginQrCode: this.realm === undefined ? user?.loginQrCode : undefined,
    };
  },
});
