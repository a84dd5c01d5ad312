/*
 * Gives permission checks what they need to know about a note, namely its role name and whether
 * the one asking owns it, and finds the meeting it was written on.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type Meeting from "korvessa-collections/models/meetings/meeting";
import { collectedRecordOf } from "korvessa-collections/models/record";
import { noteSchema } from "korvessa-schema/models/note";
import { textOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { type PermissionCondition, TARGET_ROLES, WHEN } from "korvessa-utilities/constants/permissions";

/** A private note of a member, mostly on a meeting. */
export class Note extends collectedRecordOf(noteSchema) {
  /** As what permissions see it. */
  _roles(): string[] {
    return [TARGET_ROLES.NOTES];
  }

  getMeeting(): Meeting | undefined {
    return getCollection(COLLECTIONS_NAMES.MEETINGS).findOne(this.meetingId);
  }

  when(source: unknown = {}): PermissionCondition | null {
    // The test for undefined matters: without it, a source that names no person would match a note
    // that has no `personId` either.
    const personId = textOf(source, "personId");
    return personId !== undefined && personId === this.personId ? WHEN.OWNER : null;
  }
}
