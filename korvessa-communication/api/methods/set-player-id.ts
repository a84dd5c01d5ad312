import { findProfileIn } from "korvessa-api/api/users/list-profile";
import { scoped } from "korvessa-api/utils/methods";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import { onLogout } from "korvessa-platform/accounts/login";
import { openLoginTokens } from "korvessa-platform/accounts/login-tokens";
import { sessionOf } from "korvessa-platform/accounts/sessions";
import { getCollection } from "korvessa-platform/collection/registry";
import queueGetDeviceInfoJob from "korvessa-communication/utilities/queue-get-device-info-job";
import { type DocumentOf, schema } from "korvessa-platform/schema/schema";
import { scopedSchema } from "korvessa-schema/types/helpers/scoped";
import { _console } from "korvessa-utilities/common/console";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const playerSchema = schema({ playerId: String }).extend(scopedSchema);

/** Nobody else hears of it, and it holds for this app alone. */
const QUIETLY = { pushToRedis: false, shouldSynchronize: () => false };

/** Notes on which phone the caller gets push messages. */
export const setPlayerId = new ValidatedMethod<DocumentOf<typeof playerSchema>, void>({
  name: "communication/setPlayerId",
  schema: playerSchema,
  authorizable: { loggedInOnly: true },
  mixins: [scoped],
  run({ playerId }) {
    if (this.isSimulation) return;
    const { personId, realm, connection } = this;
    // With the session, so that the phone is known also to another server, and where it signs out on a new connection.
    const _id = sessionOf(connection);
    if (_id !== undefined) openLoginTokens().update({ _id }, { $set: { playerId } });
    const community = getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne(this.communityId);
    const { communityId } = community?.getPushNotificationSettings() ?? {};
    if (!personId || !communityId) return;
    const profiles = getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES);
    const field = realm === undefined ? "playerIds" : "eventPlayerIds";
    const profile = findProfileIn(personId, realm ?? communityId);
    if (!profile || profile[field]?.includes(playerId)) return;
    _console.log(`Registering playerId ${playerId} for personId ${personId} on communityId ${communityId}.`);
    // Whoever used this phone before must not go on sending their private messages to it.
    const others = { communityId, playerIds: playerId };
    profiles.update(others, { $pull: { playerIds: playerId } }, { ...QUIETLY, communityId, multi: true });
    const inEvents = { eventPlayerIds: playerId };
    profiles.update(inEvents, { $pull: inEvents }, { ...QUIETLY, multi: true });
    profiles.update(profile._id, { $addToSet: { [field]: playerId } }, { ...QUIETLY, communityId });
    _console.log(`Queueing job to get playerId details for ${playerId}.`);
    queueGetDeviceInfoJob(communityId, playerId);
  },
});

/** Nobody goes on reading on a phone's lock screen what is written to somebody who has signed out there. */
onLogout(({ userId, session }) => {
  const playerId = session?.["playerId"];
  const personId = getCollection(COLLECTIONS_NAMES.PEOPLE).findOne({ userId })?._id;
  if (typeof playerId !== "string" || !personId) return;
  const $pull = { playerIds: playerId, eventPlayerIds: playerId };
  getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES).update(
    { personId },
    { $pull },
    { ...QUIETLY, multi: true },
  );
});
