/*
 * Tests the toolbar in two layers: the plan that shouldRender makes from an offer, as plain data,
 * and then the delete, assign and export buttons, drawn on a page and clicked. The drawn tests
 * share one page, so each draws its own element before it looks. Dialogs are loaded on demand and
 * appear outside that page, which is why they are awaited and looked up in the whole document.
 */
import store from "imports/ui/store";
import { controlsOf } from "korvessa-ui/components/forms/testing";
import { AssignButton } from "korvessa-ui/components/shared/lists/toolbar-buttons/assign-button";
import type { AssignConfirmProps } from "korvessa-ui/components/shared/lists/toolbar-buttons/assign-button";
import { DeleteButton } from "korvessa-ui/components/shared/lists/toolbar-buttons/delete-button";
import { ExportButton } from "korvessa-ui/components/shared/lists/toolbar-buttons/export-button";
import { shouldRender } from "korvessa-ui/components/shared/lists/toolbar-helpers";
import type { ToolbarOffer } from "korvessa-ui/components/shared/lists/toolbar-helpers";
import { openPage } from "korvessa-ui/testing";
import { IntlProvider } from "korvessa-vendor/react-intl";
import type { ReactNode } from "korvessa-vendor/react";
import { expect, test, vi } from "vitest";

/**
 * Gives the same answer for whatever feature is asked, so true switches polls and meeting requests
 * on together.
 */
const community = (features: boolean, allows = false) => ({
  isSomeFeatureEnabled: () => features,
  allowWantToMeetOtherAttendees: allows,
});
/**
 * Only their presence matters to shouldRender, so empty mocks are enough.
 */
const rows = { getSelectionMeta: vi.fn(), isSelected: vi.fn(), remove: vi.fn(), assign: vi.fn() };

// The expected names stand in the order in which shouldRender lists its keys, since the arrays are
// compared in order. The case with a saved filter offers assign but no community, hence no
// assignButton there.
test.each<[string, ToolbarOffer, readonly string[]]>([
  ["a plain list", {}, ["search", "exportButton"]],
  [
    "rows to choose",
    { ...rows, community: community(true) },
    ["select", "actions", "search", "assignButton", "deleteButton", "exportButton"],
  ],
  ["polls switched off", { assign: rows.assign, community: community(false) }, ["search", "exportButton"]],
  [
    "a saved filter in the place of the search",
    { ...rows, showListFilter: true, filter: {} },
    ["listFilterSelect", "listFilterBuilder", "actions", "deleteButton", "exportButton"],
  ],
  [
    "nothing to be done but to export all",
    { ...rows, disableActions: true, exportAllType: "LEADS" },
    ["actions", "search", "showExportAllButton"],
  ],
  [
    "nobody may be asked for a meeting",
    { showWantToMeetButton: true, community: community(true) },
    ["search", "exportButton"],
  ],
  [
    "people may be asked",
    { showWantToMeetButton: true, community: community(true, true) },
    ["actions", "search", "exportButton", "wantToMeetButton"],
  ],
])("the toolbar with %s", (_title, offer, parts) => {
  // A true flag becomes its name and a false one an empty array, which vanishes. Of the fourteen
  // flags a plain list keeps two, search and exportButton.
  const plan = Object.entries(shouldRender(offer));
  expect(plan.flatMap(([part, isShown]) => (isShown ? part : []))).toEqual(parts);
});

const { page, draw } = openPage(store);
const { click } = controlsOf(page);
/**
 * No messages are given, so the buttons show their default texts, which the tests compare.
 */
const show = (element: ReactNode): void =>
  draw(
    <IntlProvider locale="en" onError={() => {}}>
      {element}
    </IntlProvider>,
  );

test("who has chosen nothing is asked to choose, and nothing is removed", async () => {
  // One mock serves both halves: a single call at the end also shows that the click without a
  // selection made none.
  const remove = vi.fn();
  show(<DeleteButton remove={remove} getSelectionMeta={() => ({ count: 0 })} />);
  click(".toolbar_action-button");
  await vi.waitFor(() => expect(document.body.textContent).toContain("Selection required"));
  expect(remove).not.toHaveBeenCalled();
  // Without RemoveConfirm no question is asked, so remove is called within the click and nothing
  // has to be awaited.
  show(<DeleteButton remove={remove} getSelectionMeta={() => ({ count: 3 })} />);
  click(".toolbar_action-button");
  expect(remove).toHaveBeenCalledOnce();
});

test("a poll is assigned when one is chosen", async () => {
  const assign = vi.fn();
  // Takes the place of the dialog's body and reports a fixed pick when it is clicked.
  const Choose = ({ onSelect }: AssignConfirmProps) => (
    <button type="button" id="choose" onClick={() => onSelect("poll")} />
  );
  show(<AssignButton assign={assign} AssignConfirm={Choose} getSelectionMeta={() => ({ count: 2 })} />);
  expect(page.textContent).toBe("Assign Poll");
  click(".toolbar_action-button");
  const outside = controlsOf(document.body);
  const confirm = ".ant-modal-footer .ant-btn-primary";
  // Waits for the dialog to load and checks that it cannot be confirmed before something is
  // picked.
  await vi.waitFor(() => expect(outside.find(confirm).disabled).toBe(true));
  outside.click("#choose");
  outside.click(confirm);
  // The pick returns under both ids, with the collection that the button starts from, as nothing
  // has changed it.
  expect(assign).toHaveBeenCalledExactlyOnceWith({
    entityId: "poll",
    surveyId: "poll",
    entityCollectionName: "meetings",
  });
});

// The last case is in the app but lacks the permission, so nothing is drawn and the text is empty.
test.each([
  [{ isAdminAndNotPreview: true }, "Export"],
  [{ isAppOrPreview: true, isAppExportAllowed: true }, "Export People List"],
  [{ isAppOrPreview: true }, ""],
])("one kind of export, for %j: '%s'", (where, text) => {
  const handleExport = vi.fn();
  show(<ExportButton {...where} exportTypes={[{ value: "PEOPLE" }]} handleExport={handleExport} />);
  expect(page.textContent).toBe(text);
});
