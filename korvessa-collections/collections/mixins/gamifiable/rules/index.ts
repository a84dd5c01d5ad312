/*
 * Assigns to activities the rules that recognise them in a write, in one table for inserts and one
 * for updates. The caller picks rules by activity, runs them on a `Write`, and passes the
 * resulting award with the community to `awardPointsForActivity`.
 */
import { acceptPrivateMeeting } from "korvessa-collections/collections/mixins/gamifiable/rules/accept-private-meeting";
import { addProfilePicture } from "korvessa-collections/collections/mixins/gamifiable/rules/add-profile-picture";
import { answerSurvey } from "korvessa-collections/collections/mixins/gamifiable/rules/answer-survey";
import type { Award } from "korvessa-collections/collections/mixins/gamifiable/rules/award";
import { joinMeeting } from "korvessa-collections/collections/mixins/gamifiable/rules/join-meeting";
import { requestInformation } from "korvessa-collections/collections/mixins/gamifiable/rules/request-information";
import { requestPrivateMeeting } from "korvessa-collections/collections/mixins/gamifiable/rules/request-private-meeting";
import type { Modifier } from "korvessa-platform/documents/types";
import type { Fields } from "korvessa-platform/ejson";
import type { GameActivity } from "korvessa-utilities/constants/games";

export { awardPointsForActivity } from "korvessa-collections/collections/mixins/gamifiable/rules/award";

/** What has been written, and how the document was before. */
export type Write = Readonly<{
  id: string;
  /**
   * Empty when an award is made from the id alone, as for inserts; such rules must read the
   * document themselves.
   */
  modifier: Modifier;
  /**
   * Undefined for new documents, so rules must not count on it.
   */
  previous: Readonly<Fields> | undefined;
}>;

/** Says who has earned points with a write, and by what; nothing when nobody has. */
type Rule = (write: Write) => Award | undefined;

/**
 * Partial: an activity missing from a table is passed over for that kind of write.
 */
export type Rules = Readonly<Partial<Record<GameActivity, Rule>>>;

/**
 * These rules need no modifier, and may run some time after the insert.
 */
export const AwardOnInsert: Rules = {
  ANSWER_SURVEY: answerSurvey,
  JOIN_MEETING: joinMeeting,
};

/**
 * An upsert that inserts is tried against this table too, after the one above, with no previous
 * values.
 */
export const AwardOnUpdate: Rules = {
  REQUEST_PRIVATE_MEETING: requestPrivateMeeting,
  ACCEPT_PRIVATE_MEETING: acceptPrivateMeeting,
  ADD_PROFILE_PICTURE: addProfilePicture,
  REQUEST_INFORMATION: requestInformation,
};
