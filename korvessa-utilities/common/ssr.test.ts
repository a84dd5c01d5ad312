/*
 * Covers the base address read from request headers and the return links for single sign-on, both
 * without a server.
 */
import { getBaseUrlFromHeaders } from "korvessa-utilities/common/ssr";
import { getAppLinkProps } from "korvessa-utilities/common/sso";
import { expect, test } from "vitest";

test("the address of a request has a scheme only when a proxy tells it", () => {
  expect(getBaseUrlFromHeaders({ host: "a.b" })).toBe("//a.b");
});

test.each([
  ["https://sso/in", false, false, "https://sso/in?back=https%3A%2F%2Fapp"],
  ["https://sso/in?a=1", false, true, "https://sso/in?a=1&back=http%3A%2F%2Ffair.admin.example"],
  ["https://sso/out", true, false, "https://sso/out?return_url=https%3A%2F%2Fapp%3Flogout%3Dtrue"],
])("the community's own page %s leads back here", (url, isLogout, isAdmin, to) => {
  // No sign-out parameter is named, so the third row falls back to `return_url`. In the second,
  // the address already has a "?", so "&" joins the parameter.
  const community = {
    signInReturnUrlParameterName: "back",
    appHost: () => "https://app",
    adminHost: () => "fair.admin.example",
  };
  expect(getAppLinkProps(community, url, isLogout, isAdmin)).toMatchObject({ to, cordovaTarget: "_blank" });
});
