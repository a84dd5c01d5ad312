import { updateIntegrationCredentials } from "korvessa-importer/server/adapters/splashthat/api-wrappers/helpers";
import {
  type Credentials,
  tokenRequest,
} from "korvessa-importer/server/adapters/splashthat/api-wrappers/token-request";
import { setting, settings } from "korvessa-platform/settings";
import { secretSetting } from "korvessa-utilities/common/secrets";

/** Has the credentials renewed, and keeps the new ones with the community. */
export async function refreshCredentials(
  communityId: string,
  { refreshToken }: Credentials,
): Promise<Credentials> {
  const applicationId = setting("apiKeys.splashthat.applicationId", settings.public);
  const credentials = await tokenRequest({
    grant_type: "refresh_token",
    client_id: typeof applicationId === "string" ? applicationId : undefined,
    client_secret: secretSetting("apiKeys.splashthat.applicationSecret"),
    refresh_token: refreshToken,
  });
  updateIntegrationCredentials(communityId, credentials);
  return credentials;
}
