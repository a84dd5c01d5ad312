/*
 * Tests the file rows, the lists and the form for a new file in a drawn page, with records in the
 * client's own collection. The calls to the server and the upload dialog are mocks, so the tests
 * read what would have been sent and play the upload's progress and success themselves. The cache,
 * the action groups and the page are set up once and shared. Records stay in the collection after
 * a test, so each test uses ids of its own or removes a record before inserting it again.
 */
import { registerActionGroups } from "imports/startup/client/set-up/action-groups";
import { openCache } from "imports/startup/client/open-cache";
import store from "imports/ui/store";
import "korvessa-collections/collections/files";
import { getCollection } from "korvessa-platform/collection/registry";
import { FileRow } from "korvessa-ui/components/files/file-row";
import { FilesList } from "korvessa-ui/components/files/files-list";
import { FilesListVideoView } from "korvessa-ui/components/files/files-videos-list";
import NewFile from "korvessa-ui/components/widgets/files-list/new-file";
import { styleNameDefault } from "korvessa-ui/composers/style-names/style-name-default";
import { openPage, settle } from "korvessa-ui/testing";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { FILE_TYPES } from "korvessa-utilities/constants/files";
import { afterAll, expect, test, vi } from "vitest";

/**
 * Vitest moves vi.mock above the imports, so its factory can only use what vi.hoisted has made by
 * then. Calling done at once, without arguments, ends each call with neither an error nor a
 * result.
 */
const call = vi.hoisted(() => vi.fn((_method: unknown, _params: unknown, done: () => void) => done()));
vi.mock("korvessa-utilities/lib/ddp/call", () => ({ call }));
const uploaded = { url: "/uploads/1", filename: "cv", mimetype: "application/pdf", size: 5 };
type Upload = Readonly<{
  onSuccess: (file: object) => void;
  options: Readonly<{ onProgress: (part: number) => void }>;
}>;
/**
 * Only records its argument. The test takes the upload from mock.calls and runs its callbacks at
 * the moment it wants.
 */
const showFileUploadDialog = vi.hoisted(() => vi.fn<(upload: Upload) => void>());
vi.mock("korvessa-ui/components/forms/fields/single-file-picker/file-upload-api", () => ({
  showFileUploadDialog,
}));
openCache();
registerActionGroups();
const { page, draw, close } = openPage(store);
afterAll(close);

test("a file is changed in its place, and stays with its owner; what a colleague changes meanwhile stays too", async () => {
  const files = getCollection(COLLECTIONS_NAMES.FILES);
  const url = "https://files.example.com/plan.pdf";
  files.table.insert({
    _id: "plan",
    name: "Plan",
    url,
    type: FILE_TYPES.FILE_EXTERNAL,
    _organizationId: "o",
  });
  // Reads the record anew each time, so a second call hands the row whatever the table holds by
  // then.
  const show = (): void => {
    const file = files.findOne("plan");
    if (!file) throw new Error("The file is not there");
    draw(<FileRow file={file} styleName={styleNameDefault} canDelete canEdit isMovable={false} />);
  };
  show();
  settle(() => page.querySelector<HTMLElement>('[aria-label="Edit Plan"]')?.click());
  // waitFor repeats this as long as it throws, so the typing starts only when the input is there
  // and filled with the record's name.
  const name = await vi.waitFor(() => {
    const input = page.querySelector<HTMLInputElement>("input[name=name]");
    if (input?.value !== "Plan") throw new Error("The form is not there yet");
    return input;
  });
  settle(() => {
    // React remembers the value set through the input itself and ignores an event that brings
    // nothing new. The setter of the prototype passes by that memory, so the event below counts as
    // typing.
    Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, "value")?.set?.call(name, "Floor plan");
    name.dispatchEvent(new Event("input", { bubbles: true }));
  });
  const newUrl = "https://files.example.com/new-plan.pdf";
  // The colleague's change arrives while the form is open with a name typed but not saved. The
  // change expected below needs both: the typed name and the new address.
  files.table.update({ _id: "plan" }, { $set: { url: newUrl } });
  show();
  settle(() => page.querySelector<HTMLElement>("button[type=submit]")?.click());
  await vi.waitFor(() => expect(call).toHaveBeenCalled());
  // This relies on no call having been recorded before, as this test comes first and saves only
  // once.
  const [method, change] = call.mock.calls[0] ?? [];
  expect(method).toMatchObject({ name: "files#update" });
  // toEqual also fails on a further key with a value, so sending _organizationId along would break
  // the test. That is how it checks that the owner is left alone.
  expect(change).toEqual({
    selector: { _id: "plan" },
    changes: { name: "Floor plan", url: newUrl, type: FILE_TYPES.FILE_EXTERNAL },
  });
  await vi.waitFor(() => expect(page.querySelector("form")).toBeNull());
});

test.each([
  ["by their names", undefined, ["Arrival", "Boats"]],
  ["in the order of their session, as its page shows them", null, ["Boats", "Arrival"]],
])("videos are listed %s", (_, sortByField, expected) => {
  const files = getCollection(COLLECTIONS_NAMES.FILES);
  const videos = ["Boats", "Arrival"].flatMap((name) => {
    // The body runs once for each row of the table with the same ids, so the records of the run
    // before have to go first.
    files.table.remove({ _id: name });
    files.table.insert({ _id: name, name, type: FILE_TYPES.VIDEO_EXTERNAL });
    return files.findOne(name) ?? [];
  });
  draw(<FilesList videos={videos} videosOnly sortByField={sortByField} styleName={styleNameDefault} />);
  expect(
    Array.from(page.querySelectorAll("li"), (row) => row.textContent?.match(/Boats|Arrival/)?.[0]),
  ).toEqual(expected);
});

test("below their players films of a video site without names are called as their session, in their order", () => {
  const files = getCollection(COLLECTIONS_NAMES.FILES);
  const ids = ["dQw4w9WgXcQ", "aqz-KE-bpKQ"];
  const videos = ids.flatMap((_id) => {
    // The name is the same as the id in the address, which is the case of a film without a name of
    // its own.
    files.table.insert({ _id, name: _id, url: `https://youtu.be/${_id}`, type: FILE_TYPES.VIDEO_EXTERNAL });
    return files.find({ _id }).fetch();
  });
  draw(<FilesListVideoView files={videos} videos={videos} meeting={{ name: "Opening" }} />);
  // Each film has a second link that shows only an icon and has its name in aria-label. It has no
  // text and is left out here.
  const links = [...page.querySelectorAll("a")].filter((link) => link.textContent);
  expect(links.map(({ textContent, href }) => [textContent, href.split("/").at(-1)])).toEqual([
    ["Opening (1)", ids[0]],
    ["Opening (2)", ids[1]],
  ]);
});

test("a form waits for its file, and saves one whose own name is too short for a record under the name in the form", async () => {
  // Without this, a call from an earlier test would still be the first one in mock.calls.
  call.mockClear();
  draw(<NewFile collectionName="organization" organizationId="o" />);
  settle(() => page.querySelector<HTMLElement>(".file-picker button")?.click());
  const upload = showFileUploadDialog.mock.calls[0]?.[0];
  settle(() => upload?.options.onProgress(0.5));
  // The form is submitted at half of the upload, before it can know the address of the file. The
  // doc expected below contains that address, so a call sent right here would not match.
  settle(() => page.querySelector<HTMLElement>("button[type=submit]")?.click());
  settle(() => upload?.onSuccess(uploaded));
  await vi.waitFor(() => expect(call).toHaveBeenCalled());
  // The filename "cv" has to arrive as the name of the doc, and the other properties unchanged.
  // toMatchObject lets the doc hold more than these.
  const { filename: name, ...kept } = uploaded;
  expect(call.mock.calls[0]?.[1]).toMatchObject({ doc: { ...kept, name } });
});

test.each([
  [true, false, 2],
  [false, false, 0],
  [false, true, 2],
])(
  "with downloads allowed: %j, whoever may delete the file: %j has %i ways to save it",
  (allowed, mine, ways) => {
    const files = getCollection(COLLECTIONS_NAMES.FILES);
    // Gives each run its own record, such as "slides false true".
    const _id = `slides ${allowed} ${mine}`;
    const url = "https://files.example.com/slides.pdf";
    files.table.insert({ _id, name: "Slides", url, isDownloadEnabled: allowed });
    const file = files.findOne(_id);
    if (!file) throw new Error("The file is not there");
    // Whoever may delete the file keeps both links although downloads are off; for others the name
    // stays as mere text.
    draw(<FileRow file={file} styleName={styleNameDefault} canDelete={mine} isMovable={false} />);
    expect(page.textContent).toContain("Slides");
    expect(page.querySelectorAll('[data-cy="file-download-a-tag"]')).toHaveLength(ways);
  },
);
