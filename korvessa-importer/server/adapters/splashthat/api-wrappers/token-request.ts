import { getEpochSeconds } from "korvessa-importer/server/adapters/common/epoch-seconds";
import { fetchJson } from "korvessa-importer/server/adapters/common/data-feed-adapter-util";
import { splashTokenUrl } from "korvessa-importer/server/adapters/splashthat/constants";
import { isFields } from "korvessa-platform/ejson";
import type { SplashThatIntegrationSchema } from "korvessa-schema/models/communities/integrations/splashthat";
import { type DocumentOf, schema } from "korvessa-platform/schema/schema";

/** What the service has granted. Times are seconds. */
export type Credentials = Omit<DocumentOf<typeof SplashThatIntegrationSchema>, "eventList">;

const authorizationSchema = schema({
  access_token: String,
  token_type: String,
  expires_in: Number,
  refresh_token: String,
  scope: String,
  created_at: Number,
});

export { getEpochSeconds };

/** New credentials. They count from the moment of the request, whatever the service's clock says. */
export async function tokenRequest(qs: Readonly<Record<string, string | undefined>>): Promise<Credentials> {
  const created_at = getEpochSeconds();
  const answer = await fetchJson({ url: splashTokenUrl(), qs });
  const granted = authorizationSchema.parse({ ...(isFields(answer) && answer), created_at });
  return {
    accessToken: granted.access_token,
    tokenType: granted.token_type,
    expiresIn: String(granted.expires_in),
    refreshToken: granted.refresh_token,
    scope: granted.scope,
    createdAt: String(granted.created_at),
  };
}
