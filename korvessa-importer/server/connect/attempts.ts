import { atomic, currentTables } from "korvessa-platform/collection/tables";
import { isFields } from "korvessa-platform/ejson";
import { randomSecret } from "korvessa-platform/random";
import { lookupHash } from "korvessa-utilities/common/secrets";
import type { Fields } from "korvessa-platform/ejson";

const HOUR = 3_600_000;

/** Who has been sent to sign in at an outside system, until they come back or an hour is over. */
const openAttempts = () => currentTables().open("connectAttempts");

export type Attempt = Readonly<{
  /** The outside system, as the table of services names it. */
  service: string;
  communityId: string;
  /** What the way there was made with, and the way back needs again. */
  options: Readonly<Fields>;
}>;

/** Answers the state that the outside system gives back with its answer. Only its hash is kept. */
export function beginAttempt({ service, communityId, options }: Attempt): string {
  const state = randomSecret();
  atomic(() => {
    openAttempts().remove({ expiresAt: { $lt: new Date() } });
    openAttempts().insert({
      _id: lookupHash(state),
      service,
      communityId,
      options,
      expiresAt: new Date(Date.now() + HOUR),
    });
  });
  return state;
}

/** What a state belongs to. It answers once, and only for the service that it was made for. */
export const endAttempt = (state: string, service: string): Attempt | undefined =>
  atomic(() => {
    const selector = { _id: lookupHash(state), service, expiresAt: { $gt: new Date() } };
    const [found] = openAttempts().find({ selector, limit: 1 });
    if (!found) return undefined;
    openAttempts().remove({ _id: found._id });
    const { communityId, options } = found;
    return { service, communityId: String(communityId), options: isFields(options) ? options : {} };
  });
