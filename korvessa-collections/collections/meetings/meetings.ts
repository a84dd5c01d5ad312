/*
 * Builds the collection that holds meetings, and a second instance of it for search results. The
 * class stacks its mixins, and each hook it overrides calls super at a chosen point, so the
 * mixins' work and the meeting's own rules run in a fixed order. Before a write, the time zone is
 * filled in, the change is checked and a location given in words becomes an id; after it, what
 * hangs on the meeting follows. The hooks share the context object, from which the after hooks
 * read the roles of people and the values from before an update.
 */
import { BeginAnewError } from "korvessa-platform/collection/table";
import type { NewDocument } from "korvessa-platform/collection/collection";
import type { Document, Modifier } from "korvessa-platform/documents/types";
import { isServer } from "korvessa-platform/environment";
import builder from "korvessa-collections/collections/helpers/builder";
import { type Origin, stored } from "korvessa-collections/collections/helpers/stored";
import { equipMeeting } from "korvessa-collections/collections/meetings/after-insert";
import { followChange } from "korvessa-collections/collections/meetings/after-update";
import { clearUpAfter } from "korvessa-collections/collections/meetings/before-remove";
import { followTimes } from "korvessa-collections/collections/meetings/follow-times";
import {
  givenLocationId,
  withTimeZone,
} from "korvessa-collections/collections/meetings/given-place-and-time";
import {
  getMeetingPermissionLabels,
  getMeetingPermissionRoleNames,
  KIND_FIELDS,
} from "korvessa-collections/collections/meetings/permission-role-names";
import { labelsOfPrivateMeeting } from "korvessa-collections/collections/meetings/private-labels";
import { findMeetingsWithinMaxReminderTime } from "korvessa-collections/collections/meetings/reminders";
import { validateMeetingChange } from "korvessa-collections/collections/meetings/rules";
import { markToProcessTradeShows } from "korvessa-collections/collections/meetings/trade-shows";
import { findWithInconsistentBookedPeriodTime } from "korvessa-collections/collections/meetings/video/booking-report";
import { disableVideo } from "korvessa-collections/collections/meetings/video/disable-video";
import {
  followMeeting,
  type PreviousMeeting,
} from "korvessa-collections/collections/meetings/video/follow-meeting";
import aggregatable from "korvessa-collections/collections/mixins/aggregatable";
import { bookable } from "korvessa-collections/collections/mixins/bookable";
import common from "korvessa-collections/collections/mixins/common";
import countsLabels from "korvessa-collections/collections/mixins/counts-labels";
import hooks, {
  type AfterInsert,
  type AfterUpdate,
  type BeforeInsert,
  type BeforeRemove,
  type BeforeUpdate,
} from "korvessa-collections/collections/mixins/hooks";
import hasCustomSchema from "korvessa-collections/collections/mixins/has-custom-schema";
import permissionRoles from "korvessa-collections/collections/mixins/permission-roles";
import persistable from "korvessa-collections/collections/mixins/persistable";
import queryableWithPermissions from "korvessa-collections/collections/mixins/queryable-with-permissions";
import queryable2 from "korvessa-collections/collections/mixins/queryable2";
import { redisNamespaceble } from "korvessa-collections/collections/mixins/redis-namespaceble";
import removable from "korvessa-collections/collections/mixins/removable";
import sampleable from "korvessa-collections/collections/mixins/sampleable";
import searchable from "korvessa-collections/collections/mixins/searchable";
import { timestampable } from "korvessa-collections/collections/mixins/timestampable";
import trackRemoves from "korvessa-collections/collections/mixins/track-removes";
import trackable from "korvessa-collections/collections/mixins/virtual/trackable";
import virtualAttributes from "korvessa-collections/collections/mixins/virtual/virtual-attributes";
import { webhookable } from "korvessa-collections/collections/mixins/webhookable";
import { mix } from "korvessa-collections/helpers/mix";
import { LISTED_MEETING_FIELDS } from "korvessa-collections/models/meetings/listed-fields";
import Meeting from "korvessa-collections/models/meetings/meeting";
import PrivateMeeting from "korvessa-collections/models/meetings/private-meeting";
import * as meetingsQueries from "korvessa-collections/query-builders/meetings";
import meetingSchema from "korvessa-schema/models/meetings/meeting";
import { logZemloAutoRecord } from "korvessa-utilities/common/logs/zemloAutoRecord";
import { _console } from "korvessa-utilities/common/console";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { MEETINGS_ZEMLO_MODE } from "korvessa-utilities/constants/meetings";
import { GROUPS } from "korvessa-utilities/constants/permissions";
import { omit } from "korvessa-vendor/lodash";

/** Everything that takes place: sessions, private meetings, calls to a booth, trade shows. */
class MeetingsCollection extends mix(
  mix(
    stored({
      name: COLLECTIONS_NAMES.MEETINGS,
      schema: meetingSchema,
      record: Meeting,
    }),
    permissionRoles({
      namesOf: getMeetingPermissionRoleNames,
      fields: KIND_FIELDS,
      labelsOf: getMeetingPermissionLabels,
    }),
    hasCustomSchema(meetingSchema),
    aggregatable,
    hooks,
    common,
    timestampable,
    trackRemoves(),
    webhookable(),
    countsLabels,
  ),
  sampleable,
  redisNamespaceble,
  queryable2(meetingsQueries),
  virtualAttributes({ attributes: ["_peopleRoles", "_updatingZemloData"] }),
  trackable(),
  persistable,
  removable,
  searchable(),
  queryableWithPermissions({ group: GROUPS.MEETINGS }),
  bookable(),
) {
  static readonly FIELD_RESTRICTIONS = LISTED_MEETING_FIELDS;

  /**
   * Only a stored true gives a PrivateMeeting. A document in which isPrivate is missing, or holds
   * another value, becomes a plain Meeting, so code that needs the private class has to have the
   * field at hand.
   */
  static override transform(document: Document, collection: Origin): Meeting {
    return document["isPrivate"] === true
      ? new PrivateMeeting(document, collection)
      : new Meeting(document, collection);
  }

  /** Refuses what must not be stored; then private meetings get their labels, and all the location that a form names. */
  override beforeInsert(...[given, options, context]: BeforeInsert): NewDocument {
    // This comes first because the check, the mixins and the location lookup below all work from
    // the document that has its time zone.
    const doc = withTimeZone(given, given["communityId"]);
    // The check stands ahead of the mixins' hooks, so they don't run for a document it refuses.
    // The flag is fixed to true for an insert, whereas an update passes on the one from its
    // context.
    validateMeetingChange({ doc, options: { _updatingZemloData: true } });
    // The form's own field is taken out here, since it is not to be stored. The lookup on the next
    // line therefore reads doc, which still has it.
    const { _locationIdOrName, ...document } = super.beforeInsert(doc, options, context);
    const locationId = givenLocationId(doc, doc["communityId"]);
    // Three answers are told apart. With a locationId of "a" in the document, undefined keeps "a",
    // the id "b" puts "b" in its place, and null leaves the document without any locationId.
    // Testing for falsy values instead would mix up "nothing was said" and "no location".
    const placed =
      locationId === undefined
        ? document
        : { ...omit(document, "locationId"), ...(locationId !== null && { locationId }) };
    // This runs last, so the labels set for a private meeting replace those the caller or a mixin
    // has put there.
    return placed["isPrivate"] === true ? asPrivate(placed) : placed;
  }

  /** A private meeting that cannot be equipped goes again. */
  override afterInsert(...[id, document, options, context]: AfterInsert): void {
    const { communityId } = document;
    try {
      // The check sits inside the try, so its error takes the same way through the catch as a
      // failure further down.
      if (!communityId) throw new Error("communityId is required");
      // The meeting is read again because equipMeeting works on the model, not on the bare
      // document. If it can't be found, only the equipping is skipped and the mixins still get
      // their turn.
      const meeting = this.findOne(id);
      if (meeting)
        equipMeeting(meeting, {
          peopleRoles: context["_peopleRoles"],
          skipCalendars: Boolean(options["_skipCalendarUpdate"]),
        });
      // The mixins' hooks run after the equipping and within the try: they don't see a meeting
      // that could not be equipped, and an error of theirs leads to the removal below as well.
      super.afterInsert(id, document, options, context);
    } catch (error) {
      // This error goes on to the caller as it is, with nothing removed and nothing logged.
      if (error instanceof BeginAnewError) throw error;
      // The isPrivate condition limits the removal to private meetings. A public one stays stored,
      // though its caller gets the error too.
      this.remove({ _id: id, communityId, isPrivate: true });
      _console.error(`Rollback for meeting with id: ${id} was triggered.`, error);
      throw error;
    }
  }

  /**
   * The order differs from an insert: the mixins turn the modifier into their own before the check
   * is made, and the location is put in at the very end, into what they returned.
   */
  override beforeUpdate(...[selector, given, options, context]: BeforeUpdate): Modifier {
    // The values of $setOnInsert count only when there is no $set at all. With a modifier that
    // just unsets fields this is undefined, and so is doc below, but the check still hears of the
    // unset fields.
    const written = given.$set ?? given.$setOnInsert;
    // Asking with "in" rather than for the value lets switching off be logged too: false is
    // reported as "disabled".
    if (given.$set && "enabledForAutoRecord" in given.$set) {
      const { communityId, _id: meetingId } = selector;
      const state = given.$set["enabledForAutoRecord"] ? "enabled" : "disabled";
      logZemloAutoRecord(`changing autoRecord modifier to ${state}`, { communityId, meetingId });
    }
    // The cheap sources come first, and the database is asked only if neither the written values
    // nor the selector name a community. It stays undefined when no meeting matches.
    const communityId =
      written?.["communityId"] ?? selector["communityId"] ?? this.findOne(selector)?.communityId;
    const doc = written && withTimeZone(written, communityId);
    // Only a $set is exchanged for the version with the time zone. Values from a $setOnInsert must
    // not end up in $set, where they would be written to existing meetings as well.
    const modifier = super.beforeUpdate(
      selector,
      given.$set && doc ? { ...given, $set: doc } : given,
      options,
      context,
    );
    validateMeetingChange({
      doc,
      selector,
      unset: given.$unset,
      options: { _updatingZemloData: context["_updatingZemloData"] },
    });
    return withLocation(modifier, communityId);
  }

  override afterUpdate(...[selector, modifier, options, result, context]: AfterUpdate): void {
    const { prevValues = {} } = context;
    // The keys of prevValues are the ids of the meetings to follow. Without previous values in the
    // context the list is empty, nothing is followed, and only the mixins' hook has work to do.
    const ids = Object.keys(prevValues);
    // This precedes the fetch below, so whatever it changes in the meetings is already in what
    // followChange receives.
    followTimes(this, ids);
    const video = { isOptional: Boolean(options["isCapacityRaise"]) };
    if (isServer)
      for (const meeting of this.find({ _id: { $in: ids } }).fetch())
        followChange({
          meeting,
          previous: prevValues[meeting._id] ?? {},
          peopleRoles: context["_peopleRoles"],
          video,
        });
    super.afterUpdate(selector, modifier, options, result, context);
  }

  override beforeRemove(...[selector, options, context]: BeforeRemove): boolean | void {
    // In the browser the hook ends here, before the mixins' own beforeRemove.
    if (!isServer) return undefined;
    // The clearing up needs the whole meetings, so it has to happen while the selector still finds
    // them.
    for (const meeting of this.find(selector).fetch()) clearUpAfter(meeting);
    return super.beforeRemove(selector, options, context);
  }

  /**
   * Turns positional arguments into named options: a call with (meeting, undefined, undefined,
   * true) reaches followMeeting with forceUpdate true and forceReCreate false.
   */
  readonly updateExternalZemloData = (
    meeting: Meeting,
    previous?: PreviousMeeting,
    zoomUserId?: string,
    forceUpdate = false,
    forceReCreate = false,
  ): void => followMeeting(meeting, previous, { zoomUserId, forceUpdate, forceReCreate });

  /**
   * These functions live in modules of their own and are hung on each instance as fields. Called
   * as methods, those that aren't arrow functions get the collection as their this.
   */
  readonly disableForZEMLO = disableVideo;
  readonly findMeetingsWithinMaxReminderTime = findMeetingsWithinMaxReminderTime;
  readonly markToProcessTradeShows = markToProcessTradeShows;
  readonly findWithInconsistentBookedPeriodTime = findWithInconsistentBookedPeriodTime;
}

/** Members don't choose how a private meeting is held or labelled, and nobody waits for a place in it. */
function asPrivate(document: NewDocument): NewDocument {
  // The default mode fills in for undefined only, and it is used only if enabledForZEMLO is
  // exactly true. A mode that was given is kept.
  const {
    communityId,
    isTalkNow,
    enabledForZEMLO,
    meetingZEMLOMode = MEETINGS_ZEMLO_MODE.PRIVATE_MEETING,
  } = document;
  // The labels come after the spread and so override given ones. Without a community id in the
  // form of a string there are none to look up, and the list is empty.
  return {
    ...omit(document, "enabledForWaitList"),
    labelsIds:
      typeof communityId === "string"
        ? labelsOfPrivateMeeting({ communityId, isTalkNow: Boolean(isTalkNow) })
        : [],
    ...(enabledForZEMLO === true && { meetingZEMLOMode }),
  };
}

/** The modifier with the location that a form names in the place of its words. */
function withLocation(modifier: Modifier, communityId: unknown): Modifier {
  const { _locationIdOrName, ...$set } = modifier.$set ?? {};
  const locationId = givenLocationId({ _locationIdOrName }, communityId);
  // Nothing was said about a location, so the modifier goes back as it came, with any plain
  // locationId in it.
  if (locationId === undefined) return modifier;
  if (locationId !== null) return { ...modifier, $set: { ...$set, locationId } };
  // Null means that the location goes. The field has to leave $set as it enters $unset, because
  // MongoDB, whose update language this is, refuses one path in both.
  return { ...modifier, $set: omit($set, "locationId"), $unset: { ...modifier.$unset, locationId: "" } };
}

/**
 * This is for the type checker alone: looking up either name in the registry gives this class, and
 * nothing is registered by it at run time.
 */
declare module "korvessa-platform/collection/registry" {
  interface Collections {
    meetings: MeetingsCollection;
    "meetings-search": MeetingsCollection;
  }
}

/**
 * MeetingsSearch is built with this one as its third argument, so this has to come first: a const
 * can't be read before its own line has run.
 */
export const Meetings = builder(MeetingsCollection, COLLECTIONS_NAMES.MEETINGS);

export default Meetings;

/** Takes the results of a search, beside what else the browser has. */
export const MeetingsSearch = builder(MeetingsCollection, COLLECTIONS_NAMES.MEETINGS_SEARCH, Meetings);
