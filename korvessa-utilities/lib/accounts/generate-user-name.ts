import md5 from "korvessa-vendor/js-md5";

/** The name under which somebody signs in: one for each address in an account, however it is typed. */
export default function generateUserName(email: string | null | undefined, accountId: string): string {
  return md5(`${(email ?? "").toLowerCase()},${accountId}`);
}
