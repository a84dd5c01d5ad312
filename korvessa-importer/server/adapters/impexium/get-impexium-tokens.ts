/*
 * Trades the six access values for the two tokens that the list requests carry. The first request
 * presents the application and brings back an address and an access token; the second goes to that
 * address, with that token, to sign in the user. The order is therefore fixed. A message in either
 * answer ends the import with the service's own words.
 */
import { addressOf } from "korvessa-importer/server/adapters/common/address";
import { fetchData } from "korvessa-importer/server/adapters/common/data-feed-adapter-util";
import { parseResponse } from "korvessa-importer/server/adapters/impexium/pages";
import { ImporterError } from "korvessa-importer/server/importers/common/ImporterError";
import { textOf } from "korvessa-utilities/common/operation";

export type ImpexiumAccess = Readonly<
  Record<"email" | "password" | "appName" | "appKey" | "appId" | "appPassword", string>
>;
/** With these the service says why it refuses. */
const REFUSALS = [400, 401, 403, 404];

/**
 * Either token can be undefined; getImpexiumTokens fails only if both are missing.
 */
export type ImpexiumTokens = Readonly<{ appToken: string | undefined; userToken: string | undefined }>;

/** Signs in the application, which learns where to sign in the user. Every request needs the tokens of both. */
export async function getImpexiumTokens({
  email,
  password,
  appName,
  appKey,
  appId,
  appPassword,
}: ImpexiumAccess): Promise<ImpexiumTokens> {
  // The request is also given to parseResponse, which uses it for the excerpt in its error. An
  // answer in plain text comes back as an object with a message, so the checks below cover it too.
  const ask = async (url: string, headers: Record<string, string | undefined>, body: object) => {
    const request = { url, headers, body: JSON.stringify(body), readsErrors: REFUSALS };
    return parseResponse(await fetchData(request, "POST"), request);
  };

  const application = await ask(
    `${addressOf("impexium")}/Api/v1/WebApiUrl`,
    { "Content-Type": "application/json;charset=UTF-8" },
    { AppName: appName, AppKey: appKey },
  );
  // The service may name its reason in either field; an empty text counts as none.
  const refusal = textOf(application, "exceptionMessage") || textOf(application, "message");
  if (refusal) throw new ImporterError(refusal);

  const user = await ask(
    textOf(application, "uri") ?? "",
    { "Content-Type": "application/json", AccessToken: textOf(application, "accessToken") },
    { AppId: appId, AppPassword: appPassword, AppUserEmail: email, AppUserPassword: password },
  );
  const message = textOf(user, "message");
  if (message) throw new ImporterError(message);
  const [appToken, userToken] = [textOf(user, "appToken"), textOf(user, "userToken")];
  // An answer without a message can still grant nothing, as an empty object does.
  if (!appToken && !userToken)
    throw new ImporterError(`Authentication failed appToken: ${appToken} userToken: ${userToken}`);
  return { appToken, userToken };
}
