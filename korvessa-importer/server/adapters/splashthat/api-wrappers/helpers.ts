import type { Credentials } from "korvessa-importer/server/adapters/splashthat/api-wrappers/token-request";
import { getCollection } from "korvessa-platform/collection/registry";
import type { SplashThatIntegrationSchema } from "korvessa-schema/models/communities/integrations/splashthat";
import type { DocumentOf } from "korvessa-platform/schema/schema";
import { decryptAll } from "korvessa-utilities/common/secrets";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { INTEGRATION_FIELDS } from "korvessa-utilities/constants/data-feeds";
import { mapKeys } from "korvessa-vendor/lodash";

type Connection = DocumentOf<typeof SplashThatIntegrationSchema>;

const FIELD = INTEGRATION_FIELDS.SPLASH_THAT;

function keep(communityId: string, values: Partial<Connection>): void {
  const $set = mapKeys(values, (_value, name) => `${FIELD}.${name}`);
  getCollection(COLLECTIONS_NAMES.COMMUNITIES).update(communityId, { $set }, { noHooks: true });
}

/** Keeps new credentials with the community, beside the list of its events. */
export const updateIntegrationCredentials = (communityId: string, credentials: Credentials): void =>
  keep(communityId, credentials);

export const updateIntegrationEventList = (
  communityId: string,
  eventList: NonNullable<Connection["eventList"]>,
): void => keep(communityId, { eventList });

/** Those that the community has by now, unless they are older. Once renewed, credentials are worthless. */
export function newestCredentials(communityId: string, credentials: Credentials): Credentials {
  const kept = getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne(communityId)?.[FIELD];
  const isOlder = Number(kept?.createdAt ?? 0) < Number(credentials.createdAt ?? 0);
  return kept && !isOlder ? decryptAll(kept) : credentials;
}
