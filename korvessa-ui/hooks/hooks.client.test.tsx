/*
 * Runs hooks inside a small component against a site with stored records, and waits until they
 * give what is expected. `follow` draws a hook and returns a reader of its latest result;
 * `becomes` repeats that reading, since the data arrive later. The tests share one site, one page
 * and one store, so the address and changed records carry over from one to the next. Tests for
 * which the role matters sign in themselves.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { routes } from "imports/routes/routes";
import store from "imports/ui/store";
import { logout } from "korvessa-platform/accounts/client";
import { withAppRouter } from "korvessa-ui/composers/with-app-router/with-app-router";
import { useBySearchData } from "korvessa-ui/hooks/use-by-search-data";
import { useCounts } from "korvessa-ui/hooks/use-counts";
import { useVideoWatchLogger, useFileDownloadLogger } from "korvessa-ui/hooks/use-file-access";
import type { PlayerReport } from "korvessa-ui/hooks/use-file-access";
import { useGamificationPopup } from "korvessa-ui/hooks/use-gamification-notification";
import { useMeetingsFilesPermissions } from "korvessa-ui/hooks/use-meetings-file-permissions";
import { useMethod } from "korvessa-ui/hooks/use-method";
import { useMethodDirect } from "korvessa-ui/hooks/use-method-direct";
import { useShouldDisableChat } from "korvessa-ui/hooks/use-should-disable-chat";
import { useStatistics } from "korvessa-ui/hooks/use-statistics";
import { useSurveysInstances } from "korvessa-ui/hooks/use-surveys-instances";
import { useCommunity } from "korvessa-ui/hooks/use-community";
import { visitSite } from "korvessa-ui/hooks/testing/event-site";
import { push } from "korvessa-ui/router/actions";
import { openPage, settle } from "korvessa-ui/testing";
import { COLLECTIONS_NAMES as C } from "korvessa-utilities/constants/collections-names";
import { subscribe } from "korvessa-utilities/lib/ddp/subscribe";
import { Suspense } from "korvessa-vendor/react";
import { IntlProvider } from "korvessa-vendor/react-intl";
import { afterAll, expect, test, vi } from "vitest";

const site = await visitSite();
const { communityId, meetingId, people, fileId, surveyInstanceId, organizationId } = site;
const page = openPage(store);
afterAll(() => {
  page.close();
  return site.leave();
});
/**
 * The router works on the same store to which the tests dispatch `push`, which is how they go from
 * page to page.
 */
const Router = withAppRouter({ routes, store })(() => null);
page.draw(<Router />);
// Stays in force for the whole file, so errors written to the console don't appear in the test's
// output.
vi.spyOn(console, "error").mockReturnValue(undefined);

/** Runs a hook in a component. Answers what it gives, as it is now. */
function follow<Given>(hook: () => Given): () => Given {
  // Holds a function instead of the bare value, so that a hook which gives undefined can be told
  // from one that has not run.
  let last: (() => Given) | undefined;
  // Declared inside `follow`, so each call makes a new component type, and React mounts it without
  // any state from the one before.
  const Probe = ({ onDraw }: Readonly<{ onDraw: (given: Given) => void }>) => {
    onDraw(hook());
    return null;
  };
  page.draw(
    <IntlProvider locale="en" onError={() => {}}>
      <Suspense>
        <Probe onDraw={(given) => (last = () => given)} />
      </Suspense>
    </IntlProvider>,
  );
  // A hook that still waits inside `Suspense` has given nothing yet, and reading it throws.
  return () => {
    settle();
    if (!last) throw new Error("The hook has not run yet");
    return last();
  };
}

/**
 * `waitFor` also tries again when the reading itself throws, so a hook that has not run yet is
 * simply waited for.
 */
const becomes = (read: () => unknown, expected: unknown) =>
  vi.waitFor(() => expect(read()).toEqual(expected));

subscribe("extraInitialData", {});

test("who may do what with a meeting depends on their part in it", async () => {
  const rights = () => follow(() => useMeetingsFilesPermissions(meetingId));
  const none = {
    checkInAllowed: false,
    editSurveysAllowed: false,
    handoutsUploadAllowed: false,
    virtualVideoUploadAllowed: false,
  };
  await site.signInAs("member");
  await becomes(rights(), none);
  await site.signInAs("otherMember");
  await becomes(rights(), { ...none, editSurveysAllowed: true });
  await site.signInAs("administrator");
  await becomes(rights(), {
    ...none,
    checkInAllowed: true,
    editSurveysAllowed: true,
    handoutsUploadAllowed: true,
  });
  // Without a meeting the answer is an empty object, not the four rights set to false.
  expect(follow(() => useMeetingsFilesPermissions(null))()).toEqual({});
});

test("a closed chat is open to those who lead the meeting or the event", async () => {
  store.dispatch(push(`/meetings/${meetingId}`));
  const isClosed = follow(() => {
    useMeetingsFilesPermissions(meetingId);
    return useShouldDisableChat();
  });
  await site.signInAs("member");
  await becomes(isClosed, true);
  // Away from the meeting's page the chat is not closed for the same member; coming back closes it
  // again.
  store.dispatch(push("/people"));
  await becomes(isClosed, false);
  store.dispatch(push(`/meetings/${meetingId}`));
  await becomes(isClosed, true);
  // Both of these have `editSurveysAllowed` in the test above, which the plain member lacks.
  for (const role of ["otherMember", "administrator"] as const) {
    await site.signInAs(role);
    await becomes(isClosed, false);
  }
});

test("a video is noted once, with the seconds for which it was watched", async () => {
  await site.signInAs("member");
  // A spy without a replacement calls through, so `start` is the real time. After that the clock
  // stands wherever the loop below puts it.
  const clock = vi.spyOn(Date, "now");
  const start = Date.now();
  const file = { _id: fileId, name: "Talk", isVideo: () => true };
  const report = follow(() => useVideoWatchLogger(file))();
  // It plays from 0 to 30 and from 40 to 50. The ten seconds of pause don't count, nor does the
  // first report, before anything has played: 30 + 10 = 40 seconds.
  const reports: [at: number, report: PlayerReport][] = [
    [0, { isPlaying: false }],
    [0, { isPlaying: true }],
    [30, { isPlaying: false }],
    [40, { isPlaying: true }],
    [50, { isPlaying: true, flush: true }],
  ];
  for (const [at, given] of reports) {
    // The clock is set before the report is handed over, so that the hook finds the time which
    // belongs to it.
    clock.mockReturnValue(start + at * 1000);
    // They end it by going on to a booth.
    if (given.flush) store.dispatch(push(`/organizations/${organizationId}`));
    report(given);
  }
  clock.mockRestore();
  store.dispatch(push(`/meetings/${meetingId}`));
  // The first call gives the reader, the second the logger, and the third notes the download.
  follow(() => useFileDownloadLogger(file))()();
  await vi.waitFor(async () => {
    const logs = await site.find(C.FILE_ACCESS_LOGS);
    expect(logs).toMatchObject([{ type: "WATCH", playedSeconds: 40 }, { type: "DOWNLOAD" }]);
    const events = await site.find(C.SYSTEM_EVENTS);
    const told = events.map(({ type, value, ...at }) => [type, value, at.meetingId, at.organizationId]);
    // The log holds one record with the sum, while each stretch of playing has its own event. The
    // second stretch ends when the booth's page is already open, yet it belongs to the meeting and
    // names no organization.
    expect(told).toEqual([
      ["VIDEO_WATCHED", 30, meetingId, undefined],
      ["VIDEO_WATCHED", 10, meetingId, undefined],
      ["FILE_DOWNLOADED", 0, meetingId, undefined],
    ]);
  });
});

test("new points are announced with what they were given for", async () => {
  await site.signInAs("member");
  const { profileId, personId } = people.member;
  await site.change(C.PEOPLE_PROFILES, profileId, { points: 10 });
  const profile = { _id: profileId };
  follow(() => useGamificationPopup({ profile, community: useCommunity() }));
  // The 10 points have to reach the client before they rise, or there would be no earlier number
  // to compare with.
  await vi.waitFor(() =>
    expect(getCollection(C.PEOPLE_PROFILES).findOne(profileId)).toMatchObject({ points: 10 }),
  );
  // Leaves the drawn hook time to take in the 10 points as well.
  await new Promise((resolve) => setTimeout(resolve, 300));
  const score = { profileId, personId, createdAt: new Date(), activity: "JOIN_MEETING", points: 5 };
  // Stored before the points change, so that the reason is there when the rise from 10 to 15 is
  // noticed. The text names the score's `customLabel`, not its activity.
  await site.store(C.GAMES_SCORES, { ...score, customLabel: "Came early", multiplier: 2 });
  await site.change(C.PEOPLE_PROFILES, profileId, { points: 15 });
  await vi.waitFor(() =>
    expect(document.body.textContent).toContain("You completed Came early and earned 5 points with 2!"),
  );
});

test("a component calls methods and sees how they go", async () => {
  const read = follow(() => useMethod("test.token", { transform: (token) => typeof token }));
  expect(read()).toMatchObject({ isLoading: false, data: undefined });
  let failing: Promise<unknown> | undefined;
  // The call begins inside `settle`, so that the loading state is drawn before it is read. The
  // promise is kept because its failure is checked next.
  settle(() => (failing = read().call({ nobody: true })));
  expect(read().isLoading).toBe(true);
  // The failure shows in two places: the caller's promise rejects, and the component finds it in
  // `error`, where it stays until `reset`.
  await expect(failing).rejects.toThrow();
  await vi.waitFor(() => expect(read()).toMatchObject({ isLoading: false, error: expect.anything() }));
  settle(() => read().reset());
  expect(read().error).toBeUndefined();

  const direct = follow(() => useMethodDirect("users.getCurrentTime"));
  expect(await direct().call({ a: 1 }, { b: 2 })).toBeDefined();
  await vi.waitFor(() => expect(direct()).toMatchObject({ isLoading: false, data: expect.anything() }));
});

test("lists, counts, surveys and figures arrive for function components", async () => {
  await site.signInAs("administrator");
  const names = ["Ada", "Bea", "Cleo"];
  // The members get the surnames Zz0, Zz1 and Zz2. In descending order Cleo and Bea fill the page
  // of two, and Ada is left out.
  for (const [place, role] of (["member", "staff", "otherMember"] as const).entries())
    await site.change(C.PEOPLE_PROFILES, people[role].profileId, {
      firstName: names[place],
      lastName: `Zz${place}`,
    });
  const pages = follow(() => {
    const terms = { communityId, sortBy: [{ field: "lastName", order: -1 }] };
    const { dataFetched = [], isLoading } = useBySearchData({
      collection: C.PEOPLE_PROFILES,
      subscriptionName: "people/profiles#bySearch",
      getDefaultTerms: () => terms,
      getPaginationTerms: () => ({ limit: 2, skip: 0 }),
    });
    return [isLoading, dataFetched.map(({ firstName }) => firstName)];
  });
  await becomes(pages, [false, ["Cleo", "Bea"]]);

  const total = follow(() =>
    useCounts({ collection: C.PEOPLE_PROFILES, getDefaultTerms: () => ({ communityId }) }),
  );
  // No filter is given, so the filtered count equals the total.
  await becomes(total, { totalCount: 4, filterCount: 4, isLoading: false });

  const wanted = { surveyInstanceId, communityId };
  const surveys = follow(() => useSurveysInstances(wanted).surveyInstances.map(({ _id }) => _id));
  await becomes(surveys, [surveyInstanceId]);

  const figures = follow(() => useStatistics({ types: ["TOTAL_USERS"] }));
  const range = { startDate: new Date(0), endDate: new Date() };
  const ofBooth = { ...range, organizationId };
  // Both requests start without waiting for each other. The result and the filter have to be those
  // of the second one, for the booth.
  for (const filter of [range, ofBooth]) figures().fetch(filter);
  await becomes(() => figures().result, { types: ["TOTAL_USERS"], booth: organizationId });
  expect(figures().filter).toBe(ofBooth);
  await logout();
});
