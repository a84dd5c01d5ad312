import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import { type DocumentOf, schema } from "korvessa-platform/schema/schema";
import { scopedSchema } from "korvessa-schema/types/helpers/scoped";
import { LOGIN_QR_CODE_SECRET } from "korvessa-utilities/constants/crypto";
import { decryptAes } from "korvessa-vendor/crypto";

const argumentSchema = schema({ decoded: String }).extend(scopedSchema);

/** Any other code cannot be read with our key. */
function readLink(decoded: string, secret: string): string | null {
  try {
    const text = decryptAes(decoded, secret);
    return text.startsWith("http") ? text : null;
  } catch {
    return null;
  }
}

/**
 * The link in a scanned code that signs its holder in; null when the code is another one. Only the server has the key.
 */
export const readLoginCode = new ValidatedMethod<DocumentOf<typeof argumentSchema>, string | null>({
  name: "scanner#readLoginCode",
  schema: argumentSchema,
  isCleaned: true,
  isRead: true,
  authorizable: { loggedInOnly: false },
  run({ decoded }) {
    return this.isSimulation || !LOGIN_QR_CODE_SECRET ? null : readLink(decoded, LOGIN_QR_CODE_SECRET);
  },
});
