import { addressOf } from "korvessa-importer/server/adapters/common/address";
import { fetchJson } from "korvessa-importer/server/adapters/common/data-feed-adapter-util";
import { grantedToken, keepWithCommunity } from "korvessa-importer/server/adapters/common/kept-token";
import type { JifflenowIntegrationSchema } from "korvessa-schema/models/communities/integrations/jifflenow";
import type { DocumentOf } from "korvessa-platform/schema/schema";
import { memberOf, textOf } from "korvessa-utilities/common/operation";
import { INTEGRATION_FIELDS } from "korvessa-utilities/constants/data-feeds";

export type JifflenowSettings = DocumentOf<typeof JifflenowIntegrationSchema>;

const getEpochSeconds = (): number => Math.floor(Date.now() / 1000);

export const areJifflenowCredentialsValid = ({
  accessToken,
  createdAt,
  expiresIn,
}: JifflenowSettings): boolean =>
  Boolean(accessToken) && Number(createdAt) + Number(expiresIn) > getEpochSeconds();

/** Renews the credentials as OAuth 2.0 has it, at the address that the settings give, and keeps them. */
export async function refreshJifflenowCredentials(
  communityId: string,
  { clientId, clientSecret, refreshToken }: JifflenowSettings,
): Promise<Partial<JifflenowSettings>> {
  const createdAt = String(getEpochSeconds());
  const answer = await fetchJson(
    {
      url: addressOf("jifflenowToken"),
      form: {
        grant_type: "refresh_token",
        client_id: clientId,
        client_secret: clientSecret,
        refresh_token: refreshToken,
      },
      communityId,
    },
    "POST",
  );
  const newRefreshToken = textOf(answer, "refresh_token");
  const granted = {
    accessToken: grantedToken(answer),
    expiresIn: String(Number(memberOf(answer, "expires_in")) || 0),
    createdAt,
    ...(newRefreshToken && { refreshToken: newRefreshToken }),
  };
  keepWithCommunity({ _id: communityId }, INTEGRATION_FIELDS.JIFFLENOW, granted);
  return granted;
}
