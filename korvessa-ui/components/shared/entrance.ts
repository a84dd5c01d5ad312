import { defaultSession } from "korvessa-platform/client/default";
import { serverAddress } from "korvessa-platform/client/server-address";
import { textOf } from "korvessa-utilities/common/operation";

/** Whether an address is one of the system's own, by which members enter live meetings. */
export const isEntrance = (address: string): boolean =>
  URL.canParse(address) && /^\/zoom\/(admin\/)?join$/.test(new URL(address).pathname);

/**
 * The video service's link behind an entrance. The entrance asks who comes, and the browser that a phone opens does not
 * know: the app asks in its place. Where it gets no link, the entrance itself says why.
 */
export async function throughEntrance(address: string): Promise<string> {
  const { pathname, search } = new URL(address);
  const headers = { Authorization: `Bearer ${defaultSession().token() ?? ""}` };
  try {
    // Whatever host the link names, only this server learns who it is.
    const answer = await fetch(`${serverAddress()}${pathname}${search}`, { method: "POST", headers });
    return textOf(await answer.json(), "url") ?? address;
  } catch {
    return address;
  }
}
