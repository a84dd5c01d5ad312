import { DocumentCollection } from "korvessa-platform/collection/collection";
import { getCollection } from "korvessa-platform/collection/registry";
import { testStore } from "korvessa-platform/store/testing";
import { getBaseUrlFromHeaders, getContext } from "korvessa-utilities/common/ssr";
import { getAppLinkProps } from "korvessa-utilities/common/sso";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { beforeEach, expect, test, vi } from "vitest";

class Communities extends DocumentCollection {
  findOneByHost = (url: string, fields: Record<string, 1>) =>
    this.findOne({ domain: url.replace(/^.*\/\//, "") }, { fields });
}

beforeEach(() => {
  testStore();
  new Communities(COLLECTIONS_NAMES.COMMUNITIES);
  new DocumentCollection(COLLECTIONS_NAMES.SITES);
  const domain = "event.example.com";
  getCollection(COLLECTIONS_NAMES.COMMUNITIES).insert({
    _id: "c1",
    domain,
    name: "Event",
    features: ["SURVEYS"],
    tokenEncryptionKey: "secret",
  });
  getCollection(COLLECTIONS_NAMES.SITES).insert({ _id: "s1", communityId: "c1" });
});

const request = (host: string, browser = "chrome", path = "/people") => ({
  request: {
    headers: { host, "x-forwarded-proto": "https,http" },
    path,
    url: `${path}?x=1`,
    userAgent: browser,
    browser: { name: browser },
  },
  appendToHead: vi.fn(),
  appendToBody: vi.fn(),
  preload: vi.fn(),
  redirect: vi.fn(),
});

test("a page is made for the community of its host, without that community's secrets", () => {
  const context = getContext(request("event.example.com"));
  expect(context).toMatchObject({
    community: { _id: "c1", name: "Event" },
    fullUrl: "https://event.example.com/people",
    siteId: "s1",
    enabledFeatures: ["SURVEYS"],
  });
  expect(context?.community).not.toHaveProperty("tokenEncryptionKey");
});

test("robots that are not wanted and the phone app get no context, an unknown host is sent away", () => {
  vi.spyOn(console, "warn").mockReturnValue();
  expect(getContext(request("event.example.com", "googlebot"))).toBeDefined();
  expect(getContext(request("event.example.com", "bingbot"))).toBeUndefined();
  expect(getContext(request("event.example.com", "chrome", "/cordova/x"))).toBeUndefined();
  const unknown = request("nobody.example.com");
  expect(getContext(unknown)).toBeUndefined();
  expect(unknown.redirect).toHaveBeenCalledExactlyOnceWith("/404.html");
});

test("the address of a request has a scheme only when a proxy tells it", () => {
  expect(getBaseUrlFromHeaders({ host: "a.b" })).toBe("//a.b");
});

test.each([
  ["https://sso/in", false, false, "https://sso/in?back=https%3A%2F%2Fapp"],
  ["https://sso/in?a=1", false, true, "https://sso/in?a=1&back=https%3A%2F%2Fadmin"],
  ["https://sso/out", true, false, "https://sso/out?return_url=https%3A%2F%2Fapp%3Flogout%3Dtrue"],
])("the community's own page %s leads back here", (url, isLogout, isAdmin, to) => {
  const community = {
    signInReturnUrlParameterName: "back",
    appHost: () => "https://app",
    adminHost: () => "https://admin",
  };
  expect(getAppLinkProps(community, url, isLogout, isAdmin)).toMatchObject({ to, cordovaTarget: "_blank" });
});
