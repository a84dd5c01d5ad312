import { getCollection } from "korvessa-platform/collection/registry";
import { currentTime } from "korvessa-platform/reactivity/now";
import { questionIn } from "korvessa-collections/collections/surveys/helpers/fold";
import { wholeSummary } from "korvessa-collections/collections/surveys/helpers/hidden";
import { entriesOf, type TextEntry } from "korvessa-collections/collections/surveys/helpers/texts";
import type Meeting from "korvessa-collections/models/meetings/meeting";
import { getMeetingPageType } from "korvessa-collections/models/meetings/page-type";
import { collectedRecordOf } from "korvessa-collections/models/record";
import type Survey from "korvessa-collections/models/survey";
import { surveyInstanceSchema } from "korvessa-schema/models/survey-instance";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { SURVEY_TYPES } from "korvessa-utilities/constants/surveys";
import { getUrl, TYPES } from "korvessa-utilities/constants/system-pages";
import { updateQrCodeUrl } from "korvessa-utilities/lib/ddp/remote/generate-qr-code";

type PersonId = string | null | undefined;

/** A survey in one of the places where it is asked, with its results there. */
export default class SurveyInstance extends collectedRecordOf(surveyInstanceSchema) {
  getSurvey(): Survey | undefined {
    const { surveyId: _id, communityId } = this;
    return getCollection(COLLECTIONS_NAMES.SURVEYS).findOne({ _id, communityId });
  }

  /** The meeting at which the survey is asked, if it is. */
  getMeeting(): Meeting | undefined {
    const { entityCollectionName, entityId: _id, communityId } = this;
    const isAtMeeting = _id !== undefined && entityCollectionName === COLLECTIONS_NAMES.MEETINGS;
    return isAtMeeting ? getCollection(COLLECTIONS_NAMES.MEETINGS).findOne({ _id, communityId }) : undefined;
  }

  /** Whether members rate their session here, and nobody learns who has answered what. */
  isEvaluation(): boolean {
    return this.type === SURVEY_TYPES.EVALUATION;
  }

  /** Administrators moderate what members write, and at a meeting those who shape it. Nobody does so with their own ratings. */
  canEditResults(personId: PersonId): boolean {
    return !this.isEvaluation() && this.#isPreparedBy(personId);
  }

  #isPreparedBy(personId: PersonId): boolean {
    if (!personId) return false;
    const own = { personId, communityId: this.communityId, removedAt: null };
    const profile = getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES).findOne(own);
    return Boolean(profile?.isAdmin() || (profile && this.getMeeting()?.canEditSurveys(personId)));
  }

  /** Members see the results, unless they are meant for the speakers. */
  canSeeResults(personId: PersonId): boolean {
    if (this.onlySpeakersCanViewResults) return this.#isPreparedBy(personId);
    if (!personId) return false;
    const own = { personId, communityId: this.communityId, removedAt: null };
    return getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES).findOne(own) !== undefined;
  }

  /** What was written in answer to a question. What is hidden is there only for those who moderate. */
  writtenAnswers(questionName: string): TextEntry[] {
    return entriesOf(questionIn(wholeSummary(this), questionName));
  }

  /**
   * Whether the survey waits for its meeting to begin. Those who have prepared it see it before. Nobody rates a session
   * that was called off.
   */
  isHiddenFrom(personId: PersonId): boolean {
    if (!this.hideFromAttendeesUntilSessionStart) return false;
    const { startsAt, canceledAt } = this.getMeeting() ?? {};
    if (this.isEvaluation() && canceledAt) return true;
    return startsAt !== undefined && startsAt.getTime() > currentTime() && !this.canEditResults(personId);
  }

  /** The page on which members answer, with this survey in view. */
  getPath(): string {
    return `${this.#pagePath()}#/?surveyInstanceId=${this._id}`;
  }

  #pagePath(): string {
    const { entityCollectionName, entityId, communityId } = this;
    const meeting = this.getMeeting();
    if (meeting) {
      const { _id: meetingId, isPrivate, isPoster, isTradeShow, isTalkNow } = meeting;
      const kind = { isPrivate, isPoster, isTradeShow, isTalkNow, isVirtual: meeting.isVirtual() };
      return getUrl(getMeetingPageType(kind), { meetingId });
    }
    if (entityCollectionName === COLLECTIONS_NAMES.ORGANIZATIONS_PROFILES) {
      const profiles = getCollection(COLLECTIONS_NAMES.ORGANIZATIONS_PROFILES);
      const organizationId = profiles.findOne(entityId)?.organizationId;
      return getUrl(TYPES.ORGANIZATION_DETAILS, { organizationId });
    }
    const routes = getCollection(COLLECTIONS_NAMES.PAGE_ROUTES);
    return routes.findOne({ pageId: entityId, communityId })?.route ?? "/";
  }

  /** Has the code made that leads to the survey. */
  updateQrCodeUrl(): void {
    const { _id } = this;
    updateQrCodeUrl({ _id, content: _id, collectionName: COLLECTIONS_NAMES.SURVEYS_INSTANCES });
  }
}
