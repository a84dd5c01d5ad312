/*
 * Checks two behaviours of the poll screens against collections that the tests fill by hand.
 * Records go into the collections' tables, the components redraw from them, and the expectations
 * read the page or the arguments of the submit call. One visit, one page and one set of
 * collections serve both tests, and nothing is reset in between. The second test stores nothing
 * itself: it needs the poll that the first one stored and renamed to "Floods", so the order counts
 * and neither can be moved alone.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { SurveyForm } from "korvessa-ui/components/surveys/form";
import { SurveyInstanceCard } from "korvessa-ui/components/shared/cards/survey-instance-card";
import { visitAsMember } from "korvessa-ui/containers/testing/member";
import { ManagedPolls } from "korvessa-ui/components/surveys-instances/managed-polls";
import { styleNameDefault } from "korvessa-ui/composers/style-names/style-name-default";
import { settle } from "korvessa-ui/testing";
import "korvessa-collections/collections/labels/labels";
import "korvessa-collections/collections/meetings/meetings";
import "korvessa-collections/collections/profiles/attributes";
import "korvessa-collections/collections/surveys/surveys";
import "korvessa-collections/collections/surveys/surveys-answers";
import "korvessa-collections/collections/surveys/surveys-instances";
import { IntlProvider } from "korvessa-vendor/react-intl";
import { expect, test, vi } from "vitest";

const { communityId, page: drawn } = await visitAsMember();
const { page, draw } = drawn;
const surveys = getCollection("surveys");
const questions = getCollection("profiles-attributes");
const instances = getCollection("surveys-instances");
const place = { entityId: "booth", entityCollectionName: "organizations-profiles" };

type Stored = Readonly<{ _id: string } & Record<string, unknown>>;

/**
 * The community comes first in the record, so a test could still name another one in its fields.
 */
const put = ({ table }: typeof surveys | typeof questions | typeof instances, fields: Stored): void => {
  table.insert({ communityId, ...fields });
};

/**
 * Reads the poll anew at each call, so that a component is drawn with what is stored at that
 * moment, and fails with a clear message rather than passing on undefined.
 */
const instance = () => {
  const found = instances.findOne("instance");
  if (!found) throw new Error("The poll was not stored");
  return found;
};
/**
 * A selector that matches nothing clicks nothing and raises no error: the mistake shows only in
 * the expectation that follows.
 */
const press = (button: string): void => settle(() => page.querySelector<HTMLElement>(button)?.click());
const input = (name: string): HTMLInputElement | null => page.querySelector(`input[name="${name}"]`);

test("colleagues who look after the same polls see each other's changes, and take none of them back", async () => {
  // The poll goes in before its survey and question exist, so the card is first drawn without them
  // and has to pick them up when they arrive.
  put(instances, { _id: "instance", surveyId: "survey", isClosed: false, ...place });
  draw(
    <IntlProvider locale="en" onError={() => {}}>
      <SurveyInstanceCard
        surveyInstance={instance()}
        surveyInstanceCount={1}
        setEditSurveyInstanceId={() => {}}
      />
    </IntlProvider>,
  );
  settle(() => {
    put(questions, { _id: "question", name: "ask", type: "String", label: "Which street?" });
    put(surveys, { _id: "survey", type: "poll", name: "Streets", attributesIds: ["question"] });
  });
  expect(page.textContent).toContain("Streets");
  expect(page.textContent).toContain("Which street?");

  const submitAction = vi.fn<(poll: Readonly<{ surveyInstance: object }>) => Promise<void>>(async () => {});
  draw(
    <IntlProvider locale="en" onError={() => {}}>
      <SurveyForm
        {...place}
        communityId={communityId}
        surveyType="poll"
        survey={surveys.findOne("survey")}
        surveyInstance={instance()}
        submitAction={submitAction}
      />
    </IntlProvider>,
  );
  settle(() => {
    const field = input("editAttribute.label");
    // React keeps track of the value that is set on the element itself, and ignores an input event
    // if that seems unchanged. The setter of the prototype goes past this, so the event counts as
    // typing.
    Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, "value")?.set?.call(field, "Which quay?");
    field?.dispatchEvent(new Event("input", { bubbles: true }));
  });
  // The name has not been touched in this form, so the new one must come in, while the typed
  // question stays.
  settle(() => surveys.table.update({ _id: "survey" }, { $set: { name: "Floods" } }));
  expect(input("editSurvey.name")?.value).toBe("Floods");
  settle(() => page.querySelector<HTMLElement>("button[type=submit]")?.click());
  await vi.waitFor(() => expect(submitAction).toHaveBeenCalled());
  // What is sent unites both: the colleague's "Floods" and the "Which quay?" typed here. The
  // function after it is the dispatch that the form hands to submitAction.
  expect(submitAction.mock.calls[0]).toMatchObject([
    { survey: { name: "Floods" }, attributes: [{ label: "Which quay?" }] },
    expect.any(Function),
  ]);
  // Somebody may close the poll in the moment in which it is saved.
  expect(submitAction.mock.calls[0]?.[0].surveyInstance).not.toHaveProperty("isClosed");
});

test("a poll that is being edited stays open while another is begun, and its deletion is told", async () => {
  draw(
    <IntlProvider locale="en" onError={() => {}}>
      <ManagedPolls {...place} communityId={communityId} styleName={styleNameDefault} />
    </IntlProvider>,
  );
  const edit = () =>
    [...page.querySelectorAll("button")].find(({ textContent }) => textContent?.trim() === "Edit");
  await vi.waitFor(() => expect(edit()).toBeDefined());
  settle(() => edit()?.click());
  press("[data-cy=add-poll]");
  const names = () =>
    [...page.querySelectorAll<HTMLInputElement>('[name="editSurvey.name"]')].map(({ value }) => value);
  // The form for a new poll stands above the list, so its name field comes first and that of the
  // edited poll second.
  expect(names()).toEqual(["", "Floods"]);
  settle(() => instances.table.remove({ _id: "instance" }));
  await vi.waitFor(() => expect(document.body.textContent).toContain("has been deleted"));
  expect(names()).toEqual([""]);
});
