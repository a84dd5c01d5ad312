import { userId } from "korvessa-platform/accounts/current-user";
import { nonreactive } from "korvessa-platform/reactivity/computation";

/** Under this name the browser remembers where the picture of the user's own code lies. */
export const keyOfOwnCode = (): string => `qrCode ${nonreactive(userId)}`;

export function rememberOwnCode(url: string): void {
  try {
    localStorage.setItem(keyOfOwnCode(), JSON.stringify(url));
  } catch {
    // The browser is told to keep nothing.
  }
}
