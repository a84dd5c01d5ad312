/*
 * Drives forms made by `withReduxForm` in a drawn page: it types, leaves fields and clicks as
 * somebody would, then compares the page with the props that the view was last given. The tests
 * share one store, one history and the mock `send`, which takes the place of saving. Before each
 * test a new form is mounted at `/form`, and afterwards it is taken out again. Drawing once more
 * under the same key keeps the mounted form and hands it other initial values, as when a document
 * changes on the server.
 */
import store from "imports/ui/store";
import { MethodError, ValidationError } from "korvessa-platform/errors";
import { schema } from "korvessa-platform/schema/schema";
import { afterwards } from "korvessa-platform/testing/afterwards";
import { Field } from "korvessa-ui/components/forms/field";
import { LabeledText } from "korvessa-ui/components/forms/formatted/labeled/text";
import { controlsOf } from "korvessa-ui/components/forms/testing";
import { withReduxForm } from "korvessa-ui/composers/with-redux-form/with-redux-form";
import type { FormProps } from "korvessa-ui/composers/with-redux-form/with-redux-form";
import { NextPageContext } from "korvessa-ui/contexts/next-page";
import { browserHistory } from "korvessa-ui/router/history";
import { openPage, settle } from "korvessa-ui/testing";
import { buildSchemaValidator } from "korvessa-utilities/ui/forms/form";
import { FieldArray } from "korvessa-vendor/react-final-form";
import { actions } from "korvessa-vendor/react-final-form/actions";
import { afterEach, beforeEach, expect, test, vi } from "vitest";

/**
 * With a minimum of three characters, "A" and "G" are refused by the form's own check, so that
 * `send` is not reached, while "Ada" passes.
 */
const personSchema = schema({ name: { type: String, min: 3 }, job: { type: String, optional: true } });
type Person = typeof personSchema.document;

const send = vi.fn<(values: Person) => unknown>();
/**
 * Each draw of `PersonForm` or `Shared` overwrites this, so it has to be read anew after every
 * step; props kept from before would show an old state.
 */
let seen: FormProps<Person>;

type Props = FormProps<Person> & Readonly<{ hasJob?: boolean }>;

/**
 * In the joined text the error of the whole form comes first and is empty where there is none: one
 * wrong field alone gives "|Must have at least 3 characters", no error at all gives "".
 */
const PersonForm = withReduxForm<Person>({ form: "person", validate: buildSchemaValidator(personSchema) })(({
  hasJob = true,
  ...form
}: Props) => {
  seen = form;
  return (
    <form onSubmit={form.handleSubmit(send)}>
      <p id="errors">{[form.error, ...form.errors].join("|")}</p>
      <Field name="name" component={LabeledText} label="Name" />
      {hasJob && <Field name="job" component={LabeledText} label="Job" />}
      <button type="submit">Save</button>
    </form>
  );
});

const { page, draw } = openPage(store);
const { find, write, click, leave } = controlsOf(page);
/**
 * Tells two states apart: undefined where the field has no message element, an empty text where
 * the element is there with nothing in it.
 */
const statusOf = (name: string) => find(name).closest(".field")?.querySelector(".input-message")?.textContent;
const NAME = "[name=name]";
const JOB = "[name=job]";

// The random key mounts a new form each time, so that neither values nor a refusal reach the next
// test. The mock is reset for the same reason: an answer set with `mockRejectedValue` would
// otherwise last.
beforeEach(() => {
  send.mockReset();
  browserHistory.push("/form");
  draw(<PersonForm key={Math.random()} initialValues={{ name: "Ada" }} />);
});
afterEach(() => {
  vi.restoreAllMocks();
  draw(null);
});

/** Sends the form, and waits until it is through with it. */
async function submit(): Promise<void> {
  click("button");
  // Where the form's own check refuses the values, `submitting` is false from the start and this
  // ends at once; where `send` is called, it ends after its promise has settled.
  await vi.waitFor(() => expect(seen.submitting).toBe(false));
  settle();
}

test("an error stands at its field once somebody has been there, and the form is not sent", async () => {
  write(NAME, "A");
  expect(statusOf(NAME)).toBeUndefined();
  // Without `touchOnChange` a message waits until the field is left, hence none before this
  // although "A" is already too short.
  leave(NAME);
  expect(statusOf(NAME)).toBe("Must have at least 3 characters");
  expect(document.getElementById(find(NAME).getAttribute("aria-describedby") ?? "")?.role).toBe("alert");
  await submit();
  expect(send).not.toHaveBeenCalled();
  // The focus moves in an effect that follows the refusal, and `submit` does not wait for that.
  await vi.waitFor(() => expect(document.activeElement).toBe(find(NAME)));
  expect(page.querySelector("#errors")?.textContent).toBe("|Must have at least 3 characters");
  write(NAME, "Ada L");
  expect(statusOf(NAME)).toBe("");
  expect(page.querySelector("#errors")?.textContent).toBe("");
});

// Each row takes what `send` fails with through `toSubmitErrors`, and each ends in `error`, the
// text for the whole form. Even the refused field of the validation error is told there, with its
// name in front, and the last row gets the general text because nothing in it is meant for
// readers.
test.each([
  ["a reason", "Already taken", "Already taken"],
  ["an error of the server", new MethodError("not-allowed", "Too late"), "Too late"],
  [
    "fields that the server refuses",
    new ValidationError([{ name: "doc.name", type: "minString", min: 5 }]),
    "Name: Must have at least 5 characters",
  ],
  ["a form's error", { _error: "Try again" }, "Try again"],
  ["what nobody has expected", new TypeError("x is undefined"), "Something wrong just happened"],
])(
  "a form that could not be sent because of %s says so, and keeps what was typed",
  async (_, error, text) => {
    vi.spyOn(console, "error").mockReturnValue();
    send.mockRejectedValue(error);
    write(NAME, "Grace");
    await submit();
    expect(seen).toMatchObject({ submitFailed: true, dirty: true, error: text });
    expect(find(NAME).value).toBe("Grace");
  },
);

test("what is refused at a field stands there until it is changed", async () => {
  // A plain object with field names is passed on as it is, so the text lands at the field and not
  // in `error`. Only the first sending fails; the second one gets through.
  send.mockRejectedValueOnce({ name: "Already taken" });
  write(NAME, "Grace");
  await submit();
  expect(statusOf(NAME)).toBe("Already taken");
  write(NAME, "Grace H");
  expect(statusOf(NAME)).toBe("");
  await submit();
  expect(send).toHaveBeenLastCalledWith({ name: "Grace H" }, expect.any(Function));
  expect(seen.submitSucceeded).toBe(true);
});

test("what was said of the form as a whole goes when its next values are refused for something else", async () => {
  send.mockRejectedValueOnce("Already taken");
  write(NAME, "Grace");
  await submit();
  expect(seen.error).toBe("Already taken");
  // "G" fails the form's own check, so no new answer comes that could replace the old one. The
  // text goes because `handleSubmit` calls `forgetRefusal` before it submits.
  write(NAME, "G");
  await submit();
  expect(seen).toMatchObject({ error: undefined, errors: ["Must have at least 3 characters"] });
});

test("new values of the document come in beside what somebody has changed, also where it is not to be seen", () => {
  draw(<PersonForm key="live" initialValues={{ name: "Ada", job: "Clerk" }} />);
  write(JOB, "Mathematician");
  // Only the field is taken away here, the values stay equal. `dirty` must hold nonetheless, since
  // it is reckoned from the form's values and not from the fields that are drawn.
  draw(<PersonForm key="live" hasJob={false} initialValues={{ name: "Ada", job: "Clerk" }} />);
  expect(seen.dirty).toBe(true);
  // The name was not touched and follows to "Countess"; the job was changed, so "Analyst" becomes
  // its initial value while "Mathematician" stays.
  draw(<PersonForm key="live" hasJob={false} initialValues={{ name: "Countess", job: "Analyst" }} />);
  draw(<PersonForm key="live" initialValues={{ name: "Countess", job: "Analyst" }} />);
  expect([find(NAME).value, find(JOB).value]).toEqual(["Countess", "Mathematician"]);
});

test("what was saved is shown as it is stored, and a form that follows no document keeps what was typed", async () => {
  // Without initial values there is nothing stored to show: they are undefined at the sending and
  // after it, so the form is not filled again and the space at the end stays.
  draw(<PersonForm key="new" />);
  write(NAME, "Grace ");
  await submit();
  expect(find(NAME).value).toBe("Grace ");
  draw(<PersonForm key="live" initialValues={{ name: "Ada" }} />);
  write(NAME, "Grace ");
  // The stored name arrives while the form is still being sent, when what was typed is kept. Only
  // after the success do the values differ from those it was sent with, and "Grace" replaces
  // "Grace ".
  send.mockImplementation(() => draw(<PersonForm key="live" initialValues={{ name: "Grace" }} />));
  await submit();
  await vi.waitFor(() => expect(find(NAME).value).toBe("Grace"));
  expect(seen.dirty).toBe(false);
  write(JOB, "Admiral");
  // The save before this succeeded, but the refusal of "G" ends that state. If the form still
  // counted as saved, the next draw would put the stored values over "G" and "Admiral".
  write(NAME, "G");
  await submit();
  draw(<PersonForm key="live" initialValues={{ name: "Grace" }} />);
  expect([find(NAME).value, find(JOB).value]).toEqual(["G", "Admiral"]);
  expect(seen).toMatchObject({ dirty: true, submitSucceeded: false });
});

test("who writes where somebody else has saved another text hears of it before theirs goes", async () => {
  const sayOvertaken = (theirs: unknown) => `Theirs: ${String(theirs)}`;
  const Shared = withReduxForm<Person>({ form: "shared", sayOvertaken })((form: FormProps<Person>) => {
    seen = form;
    return (
      <form onSubmit={form.handleSubmit(send)}>
        <Field name="name" component={LabeledText} label="Name" />
        <Field name="job" component={LabeledText} label="Job" />
        <button type="submit">Save</button>
      </form>
    );
  });
  const store = (name: string, job: string) => draw(<Shared initialValues={{ name, job }} />);
  store("Ada", "Clerk");
  write(NAME, "Adele");
  // Only the job changes, and nobody has touched it here, so it follows silently. The name is
  // still the "Ada" that the writer started from, so nothing is noted; "Countess" in the next draw
  // is new to them and is.
  store("Ada", "Analyst");
  store("Countess", "Analyst");
  // Only the date is replaced, so that promises and timers go on while the test decides how much
  // reading time has passed.
  vi.useFakeTimers({ toFake: ["Date"] });
  afterwards(() => vi.useRealTimers());
  // By a double click nobody has read anything.
  await submit();
  await submit();
  expect(send).not.toHaveBeenCalled();
  expect(statusOf(NAME)).toBe("Theirs: Countess");
  // Five seconds are more than `READING_TIME`, so the message counts as read, the note is dropped
  // and the next sending goes through.
  vi.setSystemTime(Date.now() + 5000);
  // Their own text comes back from the server while they go on writing, and after what somebody else has saved.
  send.mockImplementation(() => {
    // The first values to arrive during the sending count as the form's own. The second ones bring
    // "Adele", which is what was sent, so neither is held against the newer "Adele L." and the
    // last `submit` goes without a warning.
    write(NAME, "Adele L.");
    store("Countess", "Chief");
    store("Adele", "Chief");
  });
  await submit();
  expect(send.mock.lastCall?.[0]).toEqual({ name: "Adele", job: "Analyst" });
  await submit();
  expect(send).toHaveBeenCalledTimes(2);
});

test("a text that is deleted again is no change; the store reaches the form by its name", () => {
  write(JOB, "x");
  expect(seen.dirty).toBe(true);
  // The job had no initial value at all; an empty text counts as equal to that.
  write(JOB, "");
  expect(seen.dirty).toBe(false);
  settle(() => store.dispatch(actions.change("person", "job", "Poet")));
  expect(find(JOB).value).toBe("Poet");
});

const Guests = withReduxForm({ form: "guests", disableWarnUnsavedForm: true })(() => (
  <FieldArray name="guests">
    {({ fields }) => (
      <>
        {fields.map((name, index) => (
          <div key={name}>
            <Field name={`${name}.name`} component={LabeledText} />
            <button type="button" className={`remove${index}`} onClick={() => fields.remove(index)} />
          </div>
        ))}
        <button type="button" className="add" onClick={() => fields.push({})} />
      </>
    )}
  </FieldArray>
));

test("a list of fields keeps what was typed when others go, and begins anew where one is added", async () => {
  draw(<Guests initialValues={{ guests: [{ name: "Ada" }, { name: "Grace" }] }} />);
  const names = () => [...page.querySelectorAll("input")].map(({ value }) => value);
  await vi.waitFor(() => expect(names()).toEqual(["Ada", "Grace"]));
  // The selector finds the second row, a `div` right after another. Rows are named by their
  // position, so when the first one goes, "Grace H" has to move from the second name to the first.
  write("div + div > .field input", "Grace H");
  click(".add");
  click(".remove0");
  expect(names()).toEqual(["Grace H", ""]);
  click(".remove0");
  // The row that is added takes the name under which "Grace H" once stood, and must not find that
  // text again.
  click(".add");
  expect(names()).toEqual(["", ""]);
});

test("whoever leaves with unsaved changes is asked, and nobody who has saved them", async () => {
  const confirm = vi.spyOn(window, "confirm").mockReturnValue(false);
  // Answers where the history has ended up, which is the old path when the leaving was refused.
  const go = (path: string): string => {
    settle(() => browserHistory.push(path));
    return browserHistory.location.pathname;
  };
  expect(go("/form/1")).toBe("/form/1");
  write(NAME, "Grace");
  expect(go("/form/1?tab=2")).toBe("/form/1");
  expect(browserHistory.location.search).toBe("?tab=2");
  expect(confirm).not.toHaveBeenCalled();
  expect(go("/elsewhere")).toBe("/form/1");
  expect(confirm).toHaveBeenCalledOnce();
  // The page changes while `send` is still running and the values are unsaved. A form that is
  // being sent does not ask, or each redirect after a save would be held up.
  send.mockImplementation(() => browserHistory.push("/saved"));
  await submit();
  expect(browserHistory.location.pathname).toBe("/saved");
  expect(go("/elsewhere")).toBe("/elsewhere");
  // A change after the save makes the form unsaved again, so this time the question comes.
  write(NAME, "Grace H");
  confirm.mockReturnValue(true);
  expect(go("/away")).toBe("/away");
  draw(null);
  expect(go("/further")).toBe("/further");
  expect(confirm).toHaveBeenCalledTimes(2);
});

test("whoever goes back just before the form is done gets there", async () => {
  settle(() => browserHistory.push("/list"));
  settle(() => browserHistory.push("/form/2"));
  write(NAME, "Ida");
  // By now the way back was undone, to ask first.
  window.addEventListener("popstate", () => draw(null), { once: true });
  // Going back takes effect later, with a `popstate` event, so the listener has to be in place
  // before and the path is waited for.
  browserHistory.back();
  await vi.waitFor(() => expect(browserHistory.location.pathname).toBe("/list"));
});

test("a form that was sent cannot be sent again while the next page is on its way", async () => {
  draw(
    <NextPageContext value>
      <PersonForm initialValues={{ name: "Ada" }} />
    </NextPageContext>,
  );
  expect(seen.submitting).toBe(false);
  // `submit` would wait in vain here: after the success `submitting` stays true for as long as the
  // next page is loading.
  click("[type=submit]");
  await vi.waitFor(() => expect([seen.submitSucceeded, seen.submitting]).toEqual([true, true]));
});
