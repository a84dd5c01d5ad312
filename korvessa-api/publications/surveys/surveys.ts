import { type Ask, publication } from "korvessa-api/publications/publication";
import type { Found } from "korvessa-api/utils/access/readable";
import { textOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const {
  LABELS,
  MEETINGS,
  ORGANIZATIONS_PROFILES,
  PROFILES_ATTRIBUTES,
  SURVEYS,
  SURVEYS_ANSWERS,
  SURVEYS_INSTANCES,
} = COLLECTIONS_NAMES;

/** Surveys with their questions and the answers to choose from. */
function withQuestions(surveys: Found, { select }: Ask): readonly Found[] {
  const questions = select(PROFILES_ATTRIBUTES, { _id: { $in: surveys.values("attributesIds") } });
  return [surveys, questions, select(LABELS, { labelSetId: { $in: questions.values("labelSetId") } })];
}

/** Surveys where they are asked, with what the reader has answered. */
function asAsked(instances: Found, ask: Ask): readonly Found[] {
  const { viewer, terms, select } = ask;
  const surveys = select(SURVEYS, { _id: { $in: instances.values("surveyId") } });
  return [
    instances,
    select(SURVEYS_ANSWERS, {
      personId: viewer.personId,
      surveyInstanceId: { $in: instances.values() },
    }),
    ...(terms["shouldFetchAttributeData"] === false ? [surveys] : withQuestions(surveys, ask)),
  ];
}

publication("surveys/surveys#byId", (ask) => withQuestions(ask.find(SURVEYS, "id"), ask));

/** One of them; for its own page also the meeting or the booth to which that leads back. */
publication("surveys/surveysInstances#byId", (ask) => {
  const instances = ask.find(SURVEYS_INSTANCES, "id");
  const place = { _id: { $in: instances.values("entityId") } };
  const places = () => [ask.select(MEETINGS, place), ask.select(ORGANIZATIONS_PROFILES, place)];
  return [...asAsked(instances, ask), ...(ask.terms["withPlace"] === true ? places() : [])];
});

/** What is asked at a meeting, a booth or a page. */
publication("surveys/surveysInstances#byEntity", (ask) => {
  const { terms, select } = ask;
  const entityId = textOf(terms, "entityId");
  if (!entityId) return null;
  const [surveyId, type] = [textOf(terms, "surveyId"), textOf(terms, "surveyType")];
  const entityCollectionName = textOf(terms, "entityCollectionName");
  const { isClosed } = terms;
  const instances = select(SURVEYS_INSTANCES, {
    entityId,
    ...(entityCollectionName && { entityCollectionName }),
    ...(surveyId && { surveyId }),
    ...(type && { type }),
    ...(typeof isClosed === "boolean" && { isClosed: isClosed || { $ne: true } }),
  });
  return asAsked(instances, ask);
});
