/*
 * Removes files on behalf of somebody with the right to delete them. The last mixin listed runs
 * first, so handlingFiles checks the delete right before endingStreams passes the call on to the
 * removal. Once that returns, the streams scheduled for the same ids are ended.
 */
import { handlingFiles } from "korvessa-api/api/files/methods/rights";
import { destroyable, scoped } from "korvessa-api/utils/methods";
import { step } from "korvessa-api/utils/methods/step";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import { endScheduledStreams } from "korvessa-collections/helpers/scheduled-stream";
import type { Scope } from "korvessa-schema/types/helpers/method-create";
import { textsIn } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

type Argument = Scope & { ids?: string[] | undefined; includingAccount?: boolean | undefined };

const endingStreams = step((call, argument, next) => {
  // The removal goes first: when it throws, no stream is ended.
  const answer = next?.(argument);
  const { communityId, isSimulation } = call;
  // Streams end on the server alone, and only in a known community.
  if (!isSimulation && communityId) endScheduledStreams(textsIn(argument["ids"]), communityId);
  return answer;
});

/** Marks files as removed. */
const destroy = new ValidatedMethod<Argument, void>({
  name: "files#destroy",
  validate: null,
  authorizable: { loggedInOnly: true },
  mixins: [
    destroyable(COLLECTIONS_NAMES.FILES, { defer: true, skipJob: true }),
    endingStreams,
    handlingFiles,
    scoped,
  ],
});

export default destroy;
