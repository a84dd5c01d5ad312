/*
 * Records a member's answers to one survey instance. Before `run` starts, the mixins settle the
 * event and check the permission to create poll answers. `run` then checks that the caller can
 * read this survey, and the collection stores the answers under the caller's identity.
 */
import { requireReadable } from "korvessa-api/api/surveys/methods/readable";
import { rolesBearerFor } from "korvessa-api/utils/access/permitted";
import { scoped } from "korvessa-api/utils/methods";
import { forMembers } from "korvessa-api/utils/methods/authorizable";
import { participant } from "korvessa-api/utils/methods/participant";
import { permissable } from "korvessa-api/utils/methods/permissable";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import { getCollection } from "korvessa-platform/collection/registry";
import { type DocumentOf, schema } from "korvessa-platform/schema/schema";
import { identifiable } from "korvessa-schema/types/helpers";
import { scopedSchema } from "korvessa-schema/types/helpers/scoped";
import { flag } from "korvessa-schema/types/optional";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { CRUD, GROUPS, TARGET_ROLES } from "korvessa-utilities/constants/permissions";

/**
 * The answers are only required to be an object here, because their keys depend on the survey's
 * questions.
 */
const argumentSchema = identifiable("surveyInstanceId")
  .extend(schema({ answersByAttributeKey: { type: Object, blackbox: true }, shouldReplaceLastVote: flag }))
  .extend(scopedSchema);

/** Stores what the caller answers to a survey. Answers the id of their answer. */
export const answerSurveyMethod = new ValidatedMethod<DocumentOf<typeof argumentSchema>, string | undefined>({
  name: "surveys/surveysInstances#answer",
  isPrompt: true,
  schema: argumentSchema,
  isCleaned: true,
  authorizable: forMembers,
  mixins: [
    permissable({
      target: TARGET_ROLES.POLL_ANSWER,
      can: CRUD.CREATE,
      group: GROUPS.POLLS,
      // Thousands vote at once.
      getSource() {
        // On the server, with an event known, roles are looked up for that event; otherwise the
        // plain user id serves as the source.
        const { isSimulation, communityId, userId } = this;
        return isSimulation || !communityId ? userId : rolesBearerFor(communityId, userId);
      },
    }),
    scoped,
  ],
  run({ surveyInstanceId, answersByAttributeKey, shouldReplaceLastVote }) {
    if (this.isSimulation) return undefined;
    // The permission above covers polls in general, not this one, so this has to come before
    // anything is stored.
    requireReadable(this, surveyInstanceId);
    // Who answers is taken from the call and not from the arguments.
    return getCollection(COLLECTIONS_NAMES.SURVEYS_INSTANCES).answer({
      ...participant(this),
      surveyInstanceId,
      answersByAttributeKey,
      shouldReplaceLastVote,
    });
  },
});
