/*
 * Checks what the profile form counts as a change and what it then saves. The action behind every
 * lookup is replaced by one mock for the whole file, and dispatch merely runs the function it is
 * given, so no store takes part. What reaches saveValues, or what saveForm rejects with, is the
 * result under test.
 */
import appActions from "korvessa-ui/actions/app-actions";
import { changesSince, saveForm } from "korvessa-ui/components/people/edit/helpers";
import { expect, test, vi } from "vitest";

test("only what differs is a change, as deep as objects go", () => {
  const before = {
    name: "Ada",
    job: undefined,
    links: ["a", "b"],
    membership: { all: { lead: true, x: 1 } },
    picture: { url: "/old.png" },
  };
  const membership = { all: { lead: false, x: 1 } };
  const now = { name: "Ada", job: null, links: ["b"], membership, picture: {}, other: {} };
  // The job went from undefined to null, which both count as nothing, so it is left out. Arrays
  // are taken whole, objects only by their differing members. The empty picture stays because it
  // replaces a filled one, while the empty "other" had nothing before it and drops out.
  expect(changesSince(before, now)).toEqual({
    links: ["b"],
    membership: { all: { lead: false } },
    picture: {},
  });
  expect(changesSince(before, before)).toEqual({});
});

/**
 * Two calls deep like the real use: the action is called with its values and returns a function,
 * which dispatch then runs.
 */
const changePassword = vi.fn<() => () => Promise<void>>(() => () => Promise.resolve());
vi.spyOn(appActions, "getAction").mockImplementation(() => changePassword);
const dispatch = (action: unknown) => (typeof action === "function" ? action() : action);
const user = { _id: "u" };

test.each([
  ["another picture", "/new.png", { profilePhoto: "/new.png" }],
  ["no picture any more", null, { picture: {} }],
])("%s is saved for what it is", async (_, profilePhoto, expected) => {
  const saveValues = vi.fn<(fields: object) => Promise<void>>(() => Promise.resolve());
  await saveForm({}, dispatch, { user, photo: { url: "/old.png" }, profilePhoto, saveValues });
  expect(saveValues).toHaveBeenCalledExactlyOnceWith(expected);
  // The chosen address equals the present one, so there is nothing to save and the count of calls
  // stays at one.
  await saveForm({}, dispatch, { user, photo: { url: "/old.png" }, profilePhoto: "/old.png", saveValues });
  expect(saveValues).toHaveBeenCalledOnce();
});

test("a wrong password is refused at its field, and nothing else is saved", async () => {
  // Rejects with a bare string, since saveForm puts only strings under oldPassword and passes
  // other errors on as they are.
  changePassword.mockReturnValueOnce(() => Promise.reject("Current password doesn't match"));
  const saveValues = vi.fn<(fields: object) => Promise<void>>();
  const values = { oldPassword: "guess", newPassword: "a new one", profile: { title: "Poet" } };
  await expect(saveForm(values, dispatch, { user, saveValues })).rejects.toEqual({
    oldPassword: "Current password doesn't match",
  });
  expect(saveValues).not.toHaveBeenCalled();
});
