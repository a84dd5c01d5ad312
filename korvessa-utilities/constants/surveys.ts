import { ATTRIBUTE_TYPE_LABELS, ATTRIBUTE_TYPE_STRING } from "./attribute-types";
import { COLLECTIONS_NAMES } from "./collections-names";
import { selfNamed, table, valuesOf } from "./table";

export const SURVEY_TYPES = table({ POLL: "poll", EVALUATION: "evaluation" });
export const SURVEY_TYPES_VALUES = valuesOf(SURVEY_TYPES);
export const SURVEY_DEFAULT_TYPE = SURVEY_TYPES.POLL;
export const SURVEY_TYPES_NAMES = table({
  [SURVEY_TYPES.POLL]: "Poll",
  [SURVEY_TYPES.EVALUATION]: "Session evaluation",
});

/** The collections whose records a survey can be attached to. */
export const SURVEY_ENTITY_COLLECTIONS = table({
  MEETINGS: COLLECTIONS_NAMES.MEETINGS,
  ORGANIZATIONS_PROFILES: COLLECTIONS_NAMES.ORGANIZATIONS_PROFILES,
  PAGES: COLLECTIONS_NAMES.PAGES,
});

export const SURVEY_RESULT_TYPES = selfNamed("PERCENTAGE", "COUNTS", "LIST", "WORDCLOUD");

/** The class that a result type gives to a question's results, and its name in the poll editor. */
export const SURVEY_RESULT_TYPES_CONFIG = table({
  PERCENTAGE: { className: "m-percentage", name: "Percentages" },
  COUNTS: { className: "m-counts", name: "Number of votes" },
  LIST: { className: "m-list", name: "List of answers" },
  WORDCLOUD: { className: "m-wordcloud", name: "Word cloud" },
});

export const SURVEY_CHART_TYPES = selfNamed("PIE_CHART", "HORIZONTAL_BAR");

export const SURVEY_CHART_TYPES_CONFIG = table({
  PIE_CHART: { className: "m-pie-chart", name: "Pie chart" },
  HORIZONTAL_BAR: { className: "m-horizontal-bar-chart", name: "Bar chart" },
});

/** What kinds of questions there are: how answers are stored and shown, and what the button below says. */
export const SURVEY_QUESTION_TYPES = table({
  MULTI_CHOICE: {
    attributeType: ATTRIBUTE_TYPE_LABELS,
    name: "Multi-choice",
    callToActionLabel: "Vote",
    resultTypes: [SURVEY_RESULT_TYPES.PERCENTAGE, SURVEY_RESULT_TYPES.COUNTS],
  },
  FREE_TEXT: {
    attributeType: ATTRIBUTE_TYPE_STRING,
    name: "Free-text entry",
    callToActionLabel: "Send",
    resultTypes: [SURVEY_RESULT_TYPES.LIST, SURVEY_RESULT_TYPES.WORDCLOUD],
  },
});

// A new question starts with these.
export const SURVEY_DEFAULT_QUESTION_TYPE = SURVEY_QUESTION_TYPES.MULTI_CHOICE;
export const SURVEY_DEFAULT_CHART_TYPE = SURVEY_CHART_TYPES.PIE_CHART;
export const SURVEY_DEFAULT_RESULT_TYPE = SURVEY_RESULT_TYPES.PERCENTAGE;

type Named = Readonly<{ name: string }>;
const options = <Key extends string>(keys: readonly Key[], names: Readonly<Record<Key, Named>>) =>
  table(keys.map((key) => ({ key, text: names[key].name })));

// Choices of the poll editor.
export const SURVEY_QUESTION_TYPE_OPTIONS = table(
  valuesOf(SURVEY_QUESTION_TYPES).map(({ attributeType, name }) => ({ key: attributeType, text: name })),
);
export const SURVEY_CHART_TYPE_OPTIONS = options(valuesOf(SURVEY_CHART_TYPES), SURVEY_CHART_TYPES_CONFIG);
export const SURVEY_MULTI_CHOICE_RESULT_OPTIONS = options(
  SURVEY_QUESTION_TYPES.MULTI_CHOICE.resultTypes,
  SURVEY_RESULT_TYPES_CONFIG,
);
export const SURVEY_FREE_TEXT_RESULT_OPTIONS = options(
  SURVEY_QUESTION_TYPES.FREE_TEXT.resultTypes,
  SURVEY_RESULT_TYPES_CONFIG,
);
