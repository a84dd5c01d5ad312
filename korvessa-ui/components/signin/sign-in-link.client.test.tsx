/*
 * Clicks a SignInLink at one address after another and reads from the store which address has been
 * kept for the return. The link is drawn once, so the store carries its value from click to click.
 */
import store from "imports/ui/store";
import { SignInLink } from "korvessa-ui/components/signin/sign-in-link";
import { openPage, settle } from "korvessa-ui/testing";
import { afterAll, expect, test } from "vitest";

const { page, draw, close } = openPage(store);
afterAll(close);

test("whoever signs in comes back to the page from which they set out, whatever links they have followed", () => {
  const signInAt = (address: string): string | undefined => {
    history.replaceState(null, "", address);
    settle(() => page.querySelector("a")?.click());
    return store.getState().returnTo.get("returnTo");
  };
  draw(<SignInLink>Sign in</SignInLink>);
  expect(signInAt("/speakers?search=a")).toBe("/speakers?search=a");
  // These pages lead to signing in themselves, so a click there must leave the address kept
  // before.
  for (const entrance of ["/login", "/sign-up", "/recover-password?token=1"])
    expect(signInAt(entrance)).toBe("/speakers?search=a");
  expect(signInAt("/agenda")).toBe("/agenda");
});
