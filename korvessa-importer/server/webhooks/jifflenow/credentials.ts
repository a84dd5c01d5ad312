/*
 * Decides whether a stored Jifflenow token can still be used, and obtains a new one through the
 * shared renewal of credentials.
 */
import { addressOf } from "korvessa-importer/server/adapters/common/address";
import { getEpochSeconds } from "korvessa-importer/server/adapters/common/epoch-seconds";
import { renewCredentials } from "korvessa-importer/server/adapters/common/renew-credentials";
import type { JifflenowIntegrationSchema } from "korvessa-schema/models/communities/integrations/jifflenow";
import type { DocumentOf } from "korvessa-platform/schema/schema";
import { INTEGRATION_FIELDS } from "korvessa-utilities/constants/data-feeds";

export type JifflenowSettings = DocumentOf<typeof JifflenowIntegrationSchema>;

/**
 * All times are in seconds: created at 1 and expiring in 9, a token ends at 10. The very second of
 * its end already counts as ended. An undefined time gives NaN, which compares as false, so such a
 * token is renewed too.
 */
export const areJifflenowCredentialsValid = ({
  accessToken,
  createdAt,
  expiresIn,
}: JifflenowSettings): boolean =>
  Boolean(accessToken) && Number(createdAt) + Number(expiresIn) > getEpochSeconds();

/** Renews the credentials at the address that the settings of this server give, and keeps them. */
export const refreshJifflenowCredentials = (
  communityId: string,
  connection: JifflenowSettings,
): Promise<Partial<JifflenowSettings>> =>
  renewCredentials({
    communityId,
    url: addressOf("jifflenowToken"),
    field: INTEGRATION_FIELDS.JIFFLENOW,
    connection,
  });
