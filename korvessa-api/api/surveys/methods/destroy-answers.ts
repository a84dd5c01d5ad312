import { destroyable, scoped } from "korvessa-api/utils/methods";
import { forAdministrators } from "korvessa-api/utils/methods/authorizable";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { REMOVE_FILTER_TYPES } from "korvessa-utilities/constants/filter-targets";

/** Removes the answers that an administrator has selected. */
export const destroySurveysAnswersMethod = new ValidatedMethod({
  name: "surveys/surveysAnswers#destroy",
  validate: null,
  authorizable: forAdministrators,
  mixins: [
    destroyable([COLLECTIONS_NAMES.SURVEYS_ANSWERS], { filterType: REMOVE_FILTER_TYPES.SELECTION }),
    scoped,
  ],
});
