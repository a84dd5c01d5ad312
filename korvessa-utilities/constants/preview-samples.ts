/*
 * Builds a set of linked sample records once, when the module loads. The meeting takes in the
 * profiles and the location's id, and the attendee and the survey in turn refer to the meeting, so
 * the constants must stay in this order. Times are reckoned from the moment of loading and don't
 * move on afterwards.
 */
import moment from "korvessa-vendor/moment-timezone";
import { COLLECTIONS_NAMES } from "./collections-names";
import { SURVEY_DEFAULT_TYPE } from "./surveys";
import { table } from "./table";

/*
 * What widgets show in the page editor's preview while no real record is chosen. The records have ids of the
 * usual form that no stored record has, so that links and keys can be made of them.
 */

const tomorrowAtTen = moment().add(1, "day").startOf("day").hour(10);

/**
 * The text goes into the markup as it stands, so it must already be valid HTML.
 */
const paragraph = (text: string): string =>
  `<p class="paragraph-node normal-paragraph-node" data-subtype="normal">${text}</p>`;

const SAMPLE_PROFILES = table([
  {
    _id: "previewMemberAnna",
    personId: "previewPersonAnna",
    firstName: "Anna",
    lastName: "Sample",
    title: "Head of Research",
    companyName: "Sample Company",
  },
  {
    _id: "previewMemberMark",
    personId: "previewPersonMark",
    firstName: "Mark",
    lastName: "Example",
    title: "Engineer",
    companyName: "Example Works",
  },
]);

export const SAMPLE_LOCATION = table({
  _id: "previewLocationAA",
  name: "Main Hall",
  coordinates: [[50, 50]],
});

/**
 * The end is reckoned on a clone because moment's add changes the object it is called on. The
 * meeting runs from 10:00 to 11:00, so the 60 that is added and the duration must change together.
 */
export const SAMPLE_MEETING = table({
  _id: "previewMeetingAAA",
  name: "Sample Session",
  description: paragraph("What this session is about stands here."),
  startsAt: tomorrowAtTen.toDate(),
  _endsAt: tomorrowAtTen.clone().add(60, "minutes").toDate(),
  duration: 60,
  hasStartTime: true,
  locationId: SAMPLE_LOCATION._id,
  labelsIds: [],
  profiles: SAMPLE_PROFILES,
});

/**
 * The spread makes a new object, so the same profile inside the meeting gets no meetings and the
 * records form no cycle.
 */
export const SAMPLE_ATTENDEE = table({ ...SAMPLE_PROFILES[0], meetings: [SAMPLE_MEETING] });

export const SAMPLE_ORGANIZATION = table({
  _id: "previewBoothAAAAA",
  organizationId: "previewCompanyAAA",
  name: "Sample Organization",
  description: paragraph("What this organization does stands here."),
  labelsIds: [],
  links: [],
});

export const SAMPLE_SURVEY_INSTANCE = table({
  _id: "previewSurveyAAAA",
  surveyId: "previewSurveyBBBB",
  type: SURVEY_DEFAULT_TYPE,
  entityCollectionName: COLLECTIONS_NAMES.MEETINGS,
  entityId: SAMPLE_MEETING._id,
  answersCount: 0,
  summary: {},
  isClosed: false,
});

/**
 * The run log holds this time twice: as a plain Date, and as the moment itself, which can still be
 * formatted.
 */
const completedAt = moment().subtract(1, "hour");

export const SAMPLE_CAMPAIGN_RUN_LOG = table({
  _id: "previewRunLogAAAA",
  longFormSubject: "Sample subject",
  longFormContent: paragraph("The text of the campaign stands here."),
  shortFormSubject: "Sample subject",
  shortFormContent: "The text of the campaign stands here.",
  sentEmailContent: {
    subject: "Sample subject",
    content: paragraph("The text of the campaign stands here."),
  },
  completedAt: completedAt.toDate(),
  completedAtInTimeZone: completedAt,
});
