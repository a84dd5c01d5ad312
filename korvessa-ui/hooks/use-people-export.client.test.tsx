/*
 * Clicks a button wired to usePeopleExport and checks the terms that reach a mocked callExport:
 * sorting by companyName must also put that field into excludeBlank.
 */
import store from "imports/ui/store";
import { callExport } from "korvessa-ui/containers/shared/lists/call-export";
import { usePeopleExport } from "korvessa-ui/hooks/use-people-export";
import { openPage } from "korvessa-ui/testing";
import { expect, test, vi } from "vitest";

// Vitest hoists this above the imports, so the hook gets the mock and nothing is exported.
vi.mock("korvessa-ui/containers/shared/lists/call-export", () => ({ callExport: vi.fn() }));

const { page, draw } = openPage(store);

test("a list that leaves out people without a company is exported without them", () => {
  const sortBy = [{ field: "companyName", order: 1 }];
  const ExportButton = () => <button type="button" onClick={usePeopleExport({ sortBy }).handleExport} />;
  draw(<ExportButton />);
  page.querySelector("button")?.click();
  const terms = { sortBy, excludeBlank: ["companyName"] };
  expect(callExport).toHaveBeenCalledWith(expect.objectContaining({ exportType: "PEOPLE", terms }));
});
