/*
 * Puts a test double in the place of the video service. The operations that would change something
 * outside go through answer, which waits a moment and then either throws or adds a line to calls.
 * The test gets the service object, whose methods may be reassigned, along with calls and
 * failOnce.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import {
  type VideoService,
  videoService,
} from "korvessa-collections/collections/meetings/video/video-service";

type Operation = "create" | "update" | "remove" | "add" | "register";

/** Stands for the outside video service: it notes what it did, and fails on demand. */
export function fakeVideoService() {
  const calls: string[] = [];
  const failing = new Set<Operation>();
  const answer = async (operation: Operation, about: string): Promise<void> => {
    await new Promise((resolve) => setTimeout(resolve, 1));
    // Set.delete is true only if the operation was marked, so the check also uses the mark up.
    // After failOnce("update") the first update throws and is not in calls, and the second one is.
    if (failing.delete(operation)) throw new Error(`no ${operation} today`);
    calls.push(`${operation} ${about}`);
  };
  const service: { -readonly [Name in keyof VideoService]: VideoService[Name] } = {
    isThere: () => true,
    check: () => undefined,
    findBookedPeriods: () => [],
    createZoomMeeting: async ({ meetingId }) => {
      // The meeting gets its externalWebinar only after the answer, so a failed creation leaves it
      // without one.
      await answer("create", meetingId);
      const externalWebinar = {
        id: `outside ${meetingId}`,
        startUrl: "https://start.example",
        joinUrl: "https://join.example",
        licenseCapacity: 300,
      };
      getCollection("meetings").update(meetingId, { $set: { externalWebinar } }, { noHooks: true });
    },
    updateZoomMeeting: ({ meetingId }) => answer("update", meetingId),
    removeZoomMeeting: ({ _id }) => answer("remove", _id),
    addPanelist: (_meetingId, personId) => answer("add", personId),
    // Shares "remove" with removeZoomMeeting, so failOnce("remove") hits whichever of the two is
    // called first.
    removePanelist: ({ personId }) => answer("remove", personId),
    updateMembershipZemloData: ({ _id }) => answer("register", _id),
  };
  videoService.provide(service);
  return { service, calls, failOnce: (operation: Operation) => void failing.add(operation) };
}
