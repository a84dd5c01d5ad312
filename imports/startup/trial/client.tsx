/*
 * Starts the client half of the trial app and adds a form for notes at the end of the page. The
 * list comes only from the subscription, by way of the local collection, while a submitted text
 * goes to the server as a method call. The output element tells how that call ended, so a note can
 * be listed before "Saved" appears.
 */
import { openCache } from "imports/startup/client/open-cache";
import { startAdmin } from "imports/startup/client/start-admin";
import { notes } from "imports/startup/trial/notes";
import type { Note } from "imports/startup/trial/notes";
import { callServerAsync, defaultConnection } from "korvessa-platform/client/default";
import { autorun } from "korvessa-platform/reactivity/computation";
import { runStartup } from "korvessa-platform/startup";
import { appReady } from "korvessa-utilities/common/app-ready";
import { useEffect, useState } from "korvessa-vendor/react";
import { createRoot } from "korvessa-vendor/react-dom/client";

function Notes() {
  const [shown, setShown] = useState<Note[]>([]);
  const [answer, setAnswer] = useState("");
  useEffect(() => {
    const subscription = defaultConnection().subscribe("trialNotes");
    // Runs again whenever the result of the query changes, and so carries each change of the
    // collection into React's state.
    const computation = autorun(() => setShown(notes.find({}, { sort: { text: 1 } }).fetch()));
    return () => {
      computation.stop();
      subscription.stop();
    };
  }, []);
  const add = (form: FormData): void => {
    // A box without a tick is missing from the form data, so get gives null and the quick method
    // is called.
    const method = form.get("slowly") ? "trialNotes#addSlowly" : "trialNotes#add";
    callServerAsync(method, [form.get("text")]).then(
      () => setAnswer("Saved"),
      (error: unknown) => setAnswer(String(error)),
    );
  };
  return (
    <form action={add}>
      <ul>
        {shown.map(({ _id, text }) => (
          <li key={_id}>{text}</li>
        ))}
      </ul>
      <input name="text" />
      <input name="slowly" type="checkbox" />
      <button type="submit">Add</button>
      <output>{answer}</output>
    </form>
  );
}

openCache();
runStartup();
startAdmin();
appReady();
createRoot(document.body.appendChild(document.createElement("div"))).render(<Notes />);
