import { wantToMeetCreate } from "korvessa-api/api/meetings/want-to-meet/create";
import { wantToMeetRemove } from "korvessa-api/api/meetings/want-to-meet/remove";
import { show, STASHED } from "korvessa-ui/actions/flashes";
import { showDone } from "korvessa-ui/notifications/notices";
import type { AppDispatch } from "korvessa-ui/store-state";
import { textOf } from "korvessa-utilities/common/operation";
import { FLASH_SUCCESS, FLASH_WARNING } from "korvessa-utilities/constants/flashes";
import { WANT_TO_MEET_TYPE } from "korvessa-utilities/constants/want-to-meet";
import { call } from "korvessa-utilities/lib/ddp/call";
import { once } from "korvessa-vendor/lodash";

type Request = Readonly<{
  dispatch: AppDispatch;
  /** Whom the list names. */
  requesteeFullName: string;
  isConnected: boolean;
}>;

type NewRequest = Request &
  Readonly<{
    requesterId: string;
    requesteeId: string;
    type?: keyof typeof WANT_TO_MEET_TYPE;
    communityId: string;
  }>;

/** Of whom the server has been asked and has not answered. Another press means the same, not once more. */
const underWay = new Set<string>();

/** Who is offline hears at once what becomes of the change; everybody else hears it when the server has answered. */
function answerTo({ dispatch, isConnected }: Request, id: string, done: string) {
  underWay.add(id);
  const succeed = once(() => {
    underWay.delete(id);
    if (isConnected) showDone(done);
    else dispatch(show(STASHED, FLASH_SUCCESS));
  });
  const fail = (error: unknown): void => {
    underWay.delete(id);
    dispatch(show(textOf(error, "reason") || textOf(error, "error"), FLASH_WARNING));
  };
  return { succeed, fail };
}

/** Puts somebody on a person's list of whom they would like to meet. */
export function callCreateWantToMeetMethod({
  requesterId,
  requesteeId,
  type = WANT_TO_MEET_TYPE.PERSON,
  communityId,
  ...request
}: NewRequest): void {
  if (underWay.has(requesteeId)) return;
  const { requesteeFullName, isConnected } = request;
  const doc = { requesterId, requesteeId, communityId, requesteeType: type };
  const { succeed, fail } = answerTo(
    request,
    requesteeId,
    `${requesteeFullName} has been added to your want to meet list.`,
  );
  call(wantToMeetCreate, { doc }, succeed, fail, { isConnected, tellsRefusal: true });
  if (!isConnected) succeed();
}

/** Takes a request off the list again. */
export function callRemoveWantToMeetMethod({ _id, ...request }: Request & Readonly<{ _id: string }>): void {
  if (underWay.has(_id)) return;
  const { requesteeFullName, isConnected } = request;
  const { succeed, fail } = answerTo(request, _id, `${requesteeFullName} has been removed from your list.`);
  call(wantToMeetRemove, { ids: [_id] }, succeed, fail, { isConnected, tellsRefusal: true });
  if (!isConnected) succeed();
}
