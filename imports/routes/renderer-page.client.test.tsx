/*
 * Walks a small two-level route table from one organization to another and checks that the move
 * reports one visit for each. The visit function is a mock, so its recorded calls are the
 * evidence. The records come from preloaded data, and the moves go through the same store and
 * history that the drawn router listens to.
 */
import { RendererPage } from "imports/routes/renderer-page";
import store, { history } from "imports/ui/store";
import "korvessa-collections/collections";
import { Cache } from "korvessa-platform/cache/cache";
import { keepDocumentsIn } from "korvessa-platform/collection/tables";
import { EnhancedRouter } from "korvessa-ui/components/shared/enhanced-router";
import { withAppRouter } from "korvessa-ui/composers/with-app-router/with-app-router";
import { push } from "korvessa-ui/router/actions";
import type { Route } from "korvessa-ui/router/routes";
import { openPage, settle } from "korvessa-ui/testing";
import { keepPreloaded } from "korvessa-utilities/lib/fast-methods/preloaded";
import { setCookieScope } from "korvessa-utilities/lib/scope/client-scope";
import { expect, test, vi } from "vitest";

/**
 * Mock factories are lifted above the imports, so the mock that one of them hands out has to be
 * created in a hoisted block too.
 */
const visit = vi.hoisted(() => vi.fn());
vi.hoisted(() => vi.stubGlobal("scrollTo", vi.fn()));
vi.mock("korvessa-ui/actions/passive-leads", () => ({ tryToRegisterOrganizationPassiveLead: visit }));
vi.mock("korvessa-utilities/lib/app/is-app", () => ({ isApp: true, isApi: false }));

const systemPageType = "ORGANIZATION_DETAILS";
/**
 * The outer route has no page type and draws the page. The inner one only names it, since
 * RendererPage returns null as soon as it gets a type.
 */
const routes: readonly Route[] = [
  {
    path: "/",
    component: RendererPage,
    routes: [{ path: "organizations/:organizationId", component: RendererPage, systemPageType }],
  },
];

test("who goes from one exhibitor to the next has visited each of them once", async () => {
  keepDocumentsIn(new Cache());
  keepPreloaded({
    communities: [{ _id: "c1", accountId: "a1", name: "Fair" }],
    pages: [{ _id: "page", communityId: "c1", systemPageType }],
  });
  setCookieScope({ communityId: "c1" });
  const Root = withAppRouter({ routes, store })(() => <EnhancedRouter history={history} routes={routes} />);
  const { draw, close } = openPage(store);
  // The first address is set before anything is drawn, so the first render already stands at
  // organization a and the start page is never counted as a stop.
  settle(() => store.dispatch(push("/organizations/a")));
  draw(<Root />);
  settle(() => store.dispatch(push("/organizations/b")));
  await vi.waitFor(() => expect(visit).toHaveBeenCalledTimes(2));
  // Both visits carry the same stored page, because one page record serves every organization.
  // Only the route parameter tells them apart.
  expect(visit.mock.calls.map(([{ params }, , page]) => [params.organizationId, page?._id])).toEqual([
    ["a", "page"],
    ["b", "page"],
  ]);
  close();
});
