import { SharedAnswer } from "korvessa-api/utils/access/shared-answer";
import { keptHere } from "korvessa-collections/collections/users/owner";
import type { SignedIn } from "korvessa-platform/accounts/login-tokens";
import { keptIn, wasLeftSince } from "korvessa-platform/accounts/owner";
import { getCollection } from "korvessa-platform/collection/registry";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** Nearly always nothing. */
const keptByUser = new SharedAnswer(({ userId }: Readonly<{ userId: string }>) =>
  keptIn(
    getCollection(COLLECTIONS_NAMES.USERS)
      .find(userId, { fields: { "services.doubts": 1 } })
      .documents()[0],
  ),
);

/**
 * Whether what somebody has in a community is kept for the owner of their address: they have signed up with it without
 * showing that it is theirs, and have not come by a mail that went there.
 */
export function isKeptFrom(
  userId: string | null | undefined,
  communityId: string | null | undefined,
  findSignIn: () => Pick<SignedIn, "mailedTo"> | undefined,
): boolean {
  const kept = userId && communityId ? keptByUser.of({ userId }) : [];
  const community = kept.length > 0 && getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne(communityId);
  const here = community ? keptHere(community) : [];
  const found = kept.find(({ what }) => here.includes(what));
  return found !== undefined && findSignIn()?.mailedTo !== found.address;
}

/** Who may fetch a file by an address that asks for no sign-in, and by a mail to whom they had signed in, if it was one. */
type Reader = Partial<SignedIn> & Readonly<{ communityId: string; madeAt?: number | undefined }>;

/** Whoever has signed up with somebody's e-mail address can have made one before its owner came. */
export const isStrangers = ({ userId, communityId, mailedTo, madeAt = 0 }: Reader): boolean =>
  userId !== undefined &&
  (wasLeftSince(userId, madeAt, mailedTo) || isKeptFrom(userId, communityId, () => ({ mailedTo })));
