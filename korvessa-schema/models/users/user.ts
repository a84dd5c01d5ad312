import { type DocumentOf, schema } from "korvessa-platform/schema/schema";
import { accountOwned, hasEmail } from "korvessa-schema/types/helpers";
import { date, text } from "korvessa-schema/types/optional";
import sampleData from "korvessa-schema/types/sample-data";
import timestamps from "korvessa-schema/types/timestamps";
import { AccountLockoutSchema } from "./account-lockout";

/** Passwords and outside identities. Nobody reads them, not even the user themselves. */
export const services = { type: Object, blackbox: true, optional: true, readers: "nobody" } as const;

/** With whom somebody signs in: once for each account that they have to do with. */
const userSchema = schema(
  {
    /** Made of the first address and the account. */
    username: text,
    freshChatRestoreId: text,
    profile: { type: Object, blackbox: true, optional: true },
    services,
    /** The picture of a code that holds the user's id. */
    qrCodeUrl: text,
    /** The picture of a code that signs its holder in as this user. */
    loginQrCode: { ...text, readers: "nobody" },
    /** Until when it does. */
    loginQrCodeExpiresAt: { ...date, readers: "nobody" },
  },
  "owner",
)
  .extend(hasEmail())
  .extend(sampleData)
  .extend(accountOwned())
  .extend(timestamps)
  .extend(AccountLockoutSchema);

export type User = DocumentOf<typeof userSchema>;

export default userSchema;
