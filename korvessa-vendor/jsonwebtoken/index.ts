/*
 * Loads the token library on the server alone. The object with its functions is the dynamic
 * import's `default`, hence the brackets around the `await`.
 */
import type JsonWebToken from "jsonwebtoken";
import { absentOnClient } from "korvessa-vendor/server-only";

export type { JwtPayload, SignOptions, VerifyOptions } from "jsonwebtoken";
export const jwtHelper: typeof JsonWebToken =
  KORVESSA_SIDE === "server" ? (await import("jsonwebtoken")).default : absentOnClient();
export default jwtHelper;
