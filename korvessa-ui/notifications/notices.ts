import type { FlashPayload } from "korvessa-ui/actions/flashes";
import type * as screenNotices from "korvessa-ui/notifications/screen-notices";
import { isClient } from "korvessa-platform/environment";
import { _console } from "korvessa-utilities/common/console";

type Screen = typeof screenNotices;

/** In milliseconds. */
const PLAIN_DURATION = 8000;

let loading: Promise<Screen> | undefined;

/** The component kit is loaded with the first notice; after a failure the next one tries again. */
function load(): Promise<Screen> {
  loading ??= import("korvessa-ui/notifications/screen-notices").catch((error: unknown) => {
    loading = undefined;
    throw error;
  });
  return loading;
}

/** Runs when the dispatch that has caused it is over, and after what was asked for before. */
function later(work: () => Promise<void> | undefined): void {
  if (!isClient) return;
  setTimeout(() => {
    work()?.catch((error: unknown) => _console.error("A notice could not be shown:", error));
  }, 0);
}

/** Without a connection the kit may not be here yet. A text needs none. */
function openPlainly(text: unknown): void {
  if (typeof text !== "string") return;
  const notice = document.createElement("p");
  notice.setAttribute("role", "alert");
  notice.className = "plain-notice";
  notice.textContent = text;
  document.body.append(notice);
  setTimeout(() => notice.remove(), PLAIN_DURATION);
}

/** What is to be shown as soon as the kit is here. */
const waiting = new Map<string, FlashPayload>();

/** Opens a notice, or gives the one that has this key the new content. */
export function openNotice(key: string, payload: FlashPayload): void {
  waiting.set(key, payload);
  later(() =>
    load()
      .then(
        ({ open }) => open(key, payload),
        () => openPlainly("message" in payload ? payload.message : payload.title),
      )
      .finally(() => waiting.delete(key)),
  );
}

/** A notice for a time that nobody has seen yet, since the kit is still on its way, has that time to come. */
export const closeNotice = (key: string): void =>
  later(() => (waiting.get(key)?.duration ? undefined : loading?.then(({ close }) => close(key))));

/** Says briefly that something has been done. It needs no answer and goes by itself. */
export const showDone = (text: string): void =>
  later(() => load().then(({ openMessage }) => openMessage(text)));

/** Says as briefly that something has failed, and why. */
export const showFailed = (text: string): void =>
  later(() =>
    load().then(
      ({ openFailure }) => openFailure(text),
      () => openPlainly(text),
    ),
  );

/** Says how far a long work is, under a key of its own; nothing ends it. */
export const showProgress = (key: string, text: string | undefined): void =>
  later(() => load().then(({ openProgress }) => openProgress(key, text)));
