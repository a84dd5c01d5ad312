import { fork } from "node:child_process";
import { once } from "node:events";
import { openCache } from "imports/startup/client/open-cache";
import { setScope } from "imports/ui/actions/auth";
import store from "imports/ui/store";
import type { JSDOM } from "jsdom";
import type { Role } from "korvessa-api/utils/testing/event";
import "korvessa-collections/collections";
import { loginWithToken } from "korvessa-platform/accounts/client";
import { callServerAsync, defaultConnection } from "korvessa-platform/client/default";
import type { Fields } from "korvessa-platform/ejson";
// A notice that comes before its code can be over before it shows.
import "korvessa-ui/notifications/screen-notices";
import { isOnline, setOnline } from "korvessa-utilities/lib/offline/offline";
import { setCookieScope } from "korvessa-utilities/lib/scope/client-scope";

declare const jsdom: JSDOM;

type Ids = Readonly<
  Record<
    "communityId" | "accountId" | "siteId" | "organizationId" | "meetingId" | "fileId" | "surveyInstanceId",
    string
  > & { people: Readonly<Record<Role, Readonly<Record<"userId" | "personId" | "profileId", string>>>> }
>;

/** Starts the event of `site.ts`, and makes this test's page one of its visitors. */
export async function visitSite() {
  const site = fork("scripts/run.mjs", ["korvessa-ui/hooks/testing/site.ts"]);
  const [message] = await once(site, "message");
  const ids: Ids = message;
  const address = `http://127.0.0.1:${message.port}`;
  jsdom.reconfigure({ url: address });
  openCache();
  setOnline(true);
  isOnline({ reactive: true });
  const { communityId, accountId, siteId } = ids;
  setCookieScope({ communityId, accountId, siteId });
  store.dispatch(setScope({ communityId, accountId, siteId }));
  const call = (name: string, ...params: unknown[]): Promise<unknown> => callServerAsync(name, params);
  return {
    ...ids,
    address,
    /** With it somebody's links sign them in. */
    token: async (role: Role) => String(await call("test.token", role)),
    signInAs: async (role: Role) => loginWithToken(String(await call("test.token", role))),
    /** The text of a code by which somebody signs in. */
    loginCode: async (role: Role) => String(await call("test.loginCode", role, address)),
    store: async (collection: string, fields: Fields) => String(await call("test.store", collection, fields)),
    change: (collection: string, _id: string, fields: Fields) => call("test.change", collection, _id, fields),
    find: async (collection: string) => {
      const found = await call("test.find", collection);
      return Array.isArray(found) ? found : [];
    },
    leave: async (): Promise<void> => {
      defaultConnection().disconnect();
      site.kill();
      // What is being drawn meanwhile needs the page.
      await new Promise((resolve) => setTimeout(resolve, 100));
    },
  };
}
