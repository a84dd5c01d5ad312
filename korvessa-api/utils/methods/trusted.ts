import { MethodError } from "korvessa-platform/errors";
import { registerMethod } from "korvessa-platform/methods/registry";
import { setting } from "korvessa-platform/settings";
import { isServed, trust } from "korvessa-api/utils/access/callers";
import { PERMISSION_DENIED_ERROR } from "korvessa-utilities/constants/errors";
import { safeEqual } from "korvessa-vendor/crypto";
import { isFields } from "korvessa-platform/ejson";
import { step } from "./step";

const denied = (reason: string): MethodError => new MethodError(PERMISSION_DENIED_ERROR, reason);

/**
 * The API server takes from the arguments who calls and where: only other servers may tell it. They say the
 * private setting `apiSecretKey` once on their connection, with the method "api.trust". Without a secret in the
 * settings nobody is trusted.
 */
export const acceptTrustedServers = (): void =>
  registerMethod(
    "api.trust",
    function (given) {
      const secret = setting("apiSecretKey");
      const said = isFields(given) ? given["secretKey"] : undefined;
      const isRight =
        typeof secret === "string" && secret !== "" && typeof said === "string" && safeEqual(said, secret);
      if (!isRight || !this.connection) throw denied("The secret key of the API server is missing or wrong");
      trust(this.connection);
      return true;
    },
    { isOfConnection: true },
  );

export const fromTrustedServer = step((call, argument, next) => {
  if (!call.isInner && !isServed(call))
    throw denied("Only servers that have shown the secret key may call this.");
  return next?.(argument);
});
