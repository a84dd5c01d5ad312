import { getCollection } from "korvessa-platform/collection/registry";
import { randomId } from "korvessa-platform/random";
import type { Creator } from "korvessa-collections/collections/communities/data-creators/creator";
import { copyAttribute } from "korvessa-collections/collections/communities/data-creators/event/attributes";
import { baseOf, copyOf, ownedBy } from "korvessa-collections/collections/communities/data-creators/helpers";
import { logObjectCreation } from "korvessa-utilities/common/logs/object-creation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const { MEETINGS, ORGANIZATIONS, ORGANIZATIONS_PROFILES, PROFILES_ATTRIBUTES, SURVEYS } = COLLECTIONS_NAMES;

/** The polls of a session or an organisation belong to it, and stay there. */
const OWNERS = [MEETINGS, ORGANIZATIONS, ORGANIZATIONS_PROFILES];

/** Takes over the polls that stand for themselves, with their questions. Answers stay where they were given. */
export const surveys: Creator = (context) => {
  const { communityId } = context;
  const base = baseOf(context);
  const copies = ownedBy(base, SURVEYS, { entityCollectionName: { $nin: OWNERS } }).map((survey) => {
    const surveyId = randomId();
    const order = Array.isArray(survey["attributesIds"]) ? survey["attributesIds"] : [];
    const found = ownedBy(base, PROFILES_ATTRIBUTES, { _id: { $in: order } });
    // Members see the questions as the list has them.
    const questions = order.flatMap((id) => found.find(({ _id }) => _id === id) ?? []);
    const ids = questions.map((question) => copyAttribute(question, { communityId, surveyId })._id);
    const copy = copyOf(survey, { communityId, attributesIds: ids });
    getCollection(SURVEYS).insert({ ...copy, _id: surveyId });
    logObjectCreation(`Copied survey from ${survey._id}`, surveyId);
    return [survey._id, surveyId];
  });
  return { surveysIdsBySourceId: Object.fromEntries(copies) };
};
