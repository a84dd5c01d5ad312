import type Membership from "korvessa-collections/models/meetings/membership";

/** Meetings are found by the names of their speakers, private ones by those of all who have not called it off. */
export function updateSearchCache(membership: Membership, isPrivate: boolean | undefined): void {
  if (!isPrivate && membership.includesAttendeeRole()) return;
  if (membership.includesCanceledRole()) membership.removeSearchFromMeeting();
  else membership.pushSearchToMeeting();
}

/** The person has another name now, or is hidden, or shown again. */
export function renewSearchCache(membership: Membership): void {
  membership.removeSearchFromMeeting();
  updateSearchCache(membership, membership.getMeeting()?.isPrivate);
}
