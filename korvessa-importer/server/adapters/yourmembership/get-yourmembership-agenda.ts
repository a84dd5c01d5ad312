/*
 * Joins two readings of one event: its sessions, and its registrations, which are listed by id and
 * then fetched one by one. The registrations are indexed by session id, and each session then
 * picks up the ids of its registrations and their members. The sessions decide what is in the
 * result: a registration for a session that the event doesn't name adds nothing.
 */
import { dataFetcher, fetched } from "korvessa-importer/server/adapters/common/data-fetcher";
import { deletionFinder } from "korvessa-importer/server/adapters/common/read-each";
import {
  getRegistration,
  type Registration,
} from "korvessa-importer/server/adapters/yourmembership/api-wrappers/get-registration";
import { getRegistrationIds } from "korvessa-importer/server/adapters/yourmembership/api-wrappers/get-registration-ids";
import getYourmembershipEvent from "korvessa-importer/server/adapters/yourmembership/api-wrappers/get-yourmembership-event";
import yourMembershipFeedSettingsSchema from "korvessa-schema/models/data-import/import-job/feed-settings/your-membership-feed-settings";
import { chunk } from "korvessa-vendor/lodash";

/** An event can have thousands of registrations, and each is a request of its own. */
const AT_ONCE = 10;

/**
 * Missing ids are dropped, so two registrations of which one has no member give two registration
 * ids but one member id. The two lists can't be matched by position.
 */
const idsOf = (registrations: readonly Registration[], name: "Registration Id" | "member Id"): string[] =>
  registrations.flatMap(({ [name]: id }) => id || []);

/** The sessions of an event, with who has registered for each. A trial reads a few registrations. */
export const getYourmembershipAgenda = dataFetcher(
  yourMembershipFeedSettingsSchema,
  async ({ settings: { apiKey, saPasscode, eventId }, isTest }) => {
    const access = { apiKey, saPasscode };
    const sessions = await getYourmembershipEvent({ ...access, eventId });
    const listIds = () => getRegistrationIds({ ...access, eventId });
    // It gets the function and not a list, so that the ids can be asked for again after a failure.
    const isDeleted = deletionFinder(listIds);
    /** Nothing where it was deleted since the list has named it. */
    const read = async (id: string): Promise<readonly Registration[]> => {
      try {
        return [await getRegistration(id, access)];
      } catch (error) {
        if (await isDeleted(error, id)) return [];
        // Other failures must go on; swallowed, they would leave registrations out of the records
        // without a sign.
        throw error;
      }
    };
    const groups = chunk(await listIds(), AT_ONCE);
    const registrationsBySession = new Map<string | null, Registration[]>();
    // The groups run one after another, and a trial stops after the first, so it reads ten
    // registrations at most. Promise.all keeps the order of the ids, so the lists in the records
    // follow the service's list.
    for (const ids of isTest ? groups.slice(0, 1) : groups)
      for (const registration of (await Promise.all(ids.map(read))).flat())
        for (const sessionId of registration["Session Ids"]) {
          const others = registrationsBySession.get(sessionId);
          if (others) others.push(registration);
          else registrationsBySession.set(sessionId, [registration]);
        }
    const records = sessions.map((session) => {
      const registrations = registrationsBySession.get(session.Id) ?? [];
      const registrationIds = idsOf(registrations, "Registration Id");
      const memberIds = idsOf(registrations, "member Id");
      // A session that nobody has registered for lacks both columns; it doesn't get empty lists.
      return {
        ...session,
        ...(registrationIds.length > 0 && { "Registration Ids": registrationIds }),
        ...(memberIds.length > 0 && { "Member Ids": memberIds }),
      };
    });
    return { ...fetched(records), transformedData: "" };
  },
);
