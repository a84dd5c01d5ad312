/*
 * Answers the community and person of a call only when both are set. In a simulation it throws an
 * error that `ValidatedMethod` turns into no answer; elsewhere the error tells which is absent,
 * and a missing community is reported first.
 */
import { MethodError } from "korvessa-platform/errors";
import type { MethodInvocation } from "korvessa-platform/methods/invocation";
import { PERMISSION_DENIED_ERROR, SCOPE_NOT_FOUND_ERROR } from "korvessa-utilities/constants/errors";
import { CollectionNotHereError } from "./collection-of";

/** Who makes a call, and in which community, for what cannot be done without either. */
export function participant({
  isSimulation,
  communityId,
  personId,
}: MethodInvocation): Readonly<{ communityId: string; personId: string }> {
  if (communityId && personId) return { communityId, personId };
  if (isSimulation) throw new CollectionNotHereError("This browser does not know yet who is calling");
  throw communityId
    ? new MethodError(PERMISSION_DENIED_ERROR, "Only somebody who takes part can do this.")
    : new MethodError(SCOPE_NOT_FOUND_ERROR, "The call names no community.");
}
