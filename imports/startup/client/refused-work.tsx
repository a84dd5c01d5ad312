/*
 * Turns the calls that the server refused into one lasting notice with a line for each. The calls
 * are read from the device, named through WORDS by their method, and dated and explained by
 * Refused. Closing the notice is what removes them from the device, so until then each new reading
 * finds them again.
 */
import { parse } from "korvessa-platform/ejson";
import { close, showFlashNotification } from "korvessa-ui/actions/flashes";
import { useDateTimeFormatter } from "korvessa-ui/i18n/use-date-time-formatter";
import type { AppThunk } from "korvessa-ui/store-state";
import { whyFailed } from "korvessa-ui/util/why-failed";
import { WEEKDAY_ONLY } from "korvessa-utilities/common/date-time/date-format";
import { memberOf, textOf } from "korvessa-utilities/common/operation";
import { FLASH_ALERT } from "korvessa-utilities/constants/flashes";
import {
  type RefusedCall,
  refusedCalls,
  WAIT_LISTED,
} from "korvessa-utilities/lib/offline/database/queued-calls";

const FLASH_ID = "refused-work";

const LONGEST_QUOTE = 60;
/**
 * A text of 60 characters stays whole; one of 61 loses its last and gets an ellipsis. A missing
 * text gives empty quotation marks.
 */
const quote = (text: string | undefined): string =>
  text && text.length > LONGEST_QUOTE ? `“${text.slice(0, LONGEST_QUOTE)}…”` : `“${text ?? ""}”`;

/** What the terms of a call name, by its place in them. */
const textAt = (terms: unknown, ...path: readonly string[]): string | undefined => {
  // The last name is read as text and those before it lead to its owner: for "doc" and "body", the
  // fold goes from the terms to their doc, and textOf reads body there.
  const last = path.at(-1) ?? "";
  return textOf(
    path.slice(0, -1).reduce((owner, name) => memberOf(owner, name), terms),
    last,
  );
};

const nameOf = ({ sessionName }: RefusedCall): string => (sessionName ? quote(sessionName) : "a session");

/** In the words of the screens on which it was done. */
const WORDS: Readonly<Record<string, (terms: unknown, call: RefusedCall) => string>> = {
  "scanner#scan": (terms) => `The badge ${quote(textOf(terms, "decoded"))}`,
  "meetings/memberships#upsert": (_terms, call) => `To join ${nameOf(call)}`,
  "meetings/memberships#updateRole": (_terms, call) => `Your answer to ${nameOf(call)}`,
  "meetings/memberships#destroy": (_terms, call) => `To leave ${nameOf(call)}`,
  "messages/messages#create": (terms) => `Your message ${quote(textAt(terms, "doc", "body"))}`,
  "person.update": () => "Your profile",
  "notes#upsert": () => "Your note",
  "leads#registerLeadInteraction": () => "What you wrote about a lead",
  "meetings/wantToMeet#create": () => "Whom you want to meet",
};

function Refused({ call }: Readonly<{ call: RefusedCall }>) {
  const { methodName, terms, refusal, methodDate, failingSince } = call;
  // A person's name in the refusal goes before the words for the method. A method without words
  // becomes "A change", and its terms are then not parsed.
  const what = refusal.personFullName ?? WORDS[methodName]?.(parse(terms), call) ?? "A change";
  const format = useDateTimeFormatter({ defaultDateFormat: WEEKDAY_ONLY });
  const at = new Date(methodDate);
  return (
    <li>
      <b>{what}</b>, {format(at, { showDate: true })} {format(at, { showTime: true })}:{" "}
      {failingSince ? "the server could not do it for a whole day." : whyFailed(refusal)}
    </li>
  );
}

/**
 * Lists what the server does not carry out of what was done without a connection. It stays on the device, and comes back
 * with each page, until its user has closed the list.
 */
export const showRefusedWork = (): AppThunk<Promise<void>> => async (dispatch) => {
  const refused = await refusedCalls();
  // An empty list must stop here, since every() is true for it and the notice would speak of a
  // wait list.
  if (refused.length === 0) return;
  const store = globalThis.methodsStore;
  const onClose = (): void => {
    dispatch(close(FLASH_ID));
    // Removes just the calls that were listed, so one refused after this reading stays for the
    // next list. Without a store nothing is removed.
    for (const { key } of refused) void store?.removeItem(key);
  };
  // The mild message needs all refusals to be about a wait list: with two of those and one other,
  // the general one is shown.
  dispatch(
    showFlashNotification({
      id: FLASH_ID,
      type: FLASH_ALERT,
      message: refused.every(({ refusal }) => refusal.error === WAIT_LISTED)
        ? "You are on a wait list"
        : "Something that you did offline could not be saved",
      description: (
        <ul style={{ maxHeight: "40vh", overflowY: "auto" }}>
          {refused.map((call) => (
            <Refused call={call} key={call.key} />
          ))}
        </ul>
      ),
      duration: 0,
      onClose,
    }),
  );
};
