import { showFailed } from "korvessa-ui/notifications/notices";

/** What is on its way into a form, such as a picture for its text. Each promise answers whether it has arrived. */
const onTheirWay = new WeakMap<Element, Set<Promise<boolean>>>();

const formAt = (place: Element | null | undefined): Element | undefined =>
  place?.closest("form") ?? undefined;

/** Lets the form at a place wait for something. Answers how to say what has become of it. */
export function holdForm(place: Element | null | undefined): (hasArrived: boolean) => void {
  const form = formAt(place);
  if (!form) return () => {};
  const all = onTheirWay.get(form) ?? new Set();
  onTheirWay.set(form, all);
  let end: (hasArrived: boolean) => void = () => {};
  const one = new Promise<boolean>((resolve) => {
    end = resolve;
  });
  all.add(one);
  return (hasArrived) => {
    all.delete(one);
    // Editors report what was put into them a moment later.
    setTimeout(() => end(hasArrived), 0);
  };
}

/** Sends a form once everything is in it. Where something has failed, it is for the writer to send it without. */
export function whenComplete(place: Element | null | undefined, send: () => void): void {
  const form = formAt(place);
  const waiting = form && onTheirWay.get(form);
  if (!waiting?.size) return send();
  void Promise.all(waiting).then((arrived) => {
    if (arrived.every(Boolean)) send();
    // Whoever has gone elsewhere meanwhile reads only what is said of the file.
    else showFailed("What you wrote was not sent either.");
  });
}
