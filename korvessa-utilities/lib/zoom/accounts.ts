import { isFields } from "korvessa-platform/ejson";
import { memberOf, textOf } from "korvessa-utilities/common/operation";
import { type Host, keepHosts } from "korvessa-utilities/lib/zoom/hosts";
import { requestZoomApi } from "korvessa-utilities/lib/zoom/request";

const PAGE = 300;

/** An answer without the list is something else: whoever took it for an empty one would lose all hosts. */
function usersIn(answer: unknown): unknown[] {
  const users = memberOf(answer, "users");
  if (Array.isArray(users)) return users;
  throw new Error("The video service has not listed its accounts");
}

const numberOf = (owner: unknown, name: string): number => {
  const value = memberOf(owner, name);
  return typeof value === "number" ? value : 0;
};

/** What an account can hold stands in its settings. */
async function toHost(user: unknown): Promise<Host | undefined> {
  const _id = textOf(user, "id");
  if (!_id) return undefined;
  const { content } = await requestZoomApi("GET", `users/${encodeURIComponent(_id)}/settings`);
  const feature = memberOf(content, "feature");
  if (!isFields(feature)) return undefined;
  return {
    _id,
    type: numberOf(user, "type"),
    capacity: Math.max(numberOf(feature, "meeting_capacity"), numberOf(feature, "large_meeting_capacity")),
    webinarCapacity: feature["webinar"] === true ? numberOf(feature, "webinar_capacity") : 0,
  };
}

/** Brings the known hosts in line with the accounts that the video service has. One after the other: it counts requests. */
export async function refreshHosts(): Promise<void> {
  const hosts: Host[] = [];
  let page: string | undefined = "";
  while (page !== undefined) {
    const next = page && `&next_page_token=${encodeURIComponent(page)}`;
    const { content } = await requestZoomApi("GET", `users?status=active&page_size=${PAGE}${next}`);
    for (const user of usersIn(content)) {
      const host = await toHost(user);
      if (host) hosts.push(host);
    }
    page = textOf(content, "next_page_token") || undefined;
  }
  keepHosts(hosts);
}
