/*
 * Sets up the generic by-id composer for surveys, narrowed by `surveyType` unless the caller
 * passes its own `getDefaultTerms`. The options argument has no default, so a call needs at least
 * an empty object.
 */
import byIdData from "korvessa-ui/containers/helpers/by-id-data";
import type { FromProps } from "korvessa-ui/containers/helpers/container";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

type Typed = Readonly<{ surveyType?: string | null | undefined }>;

/** Brings a survey or poll. */
export const surveysById = ({
  getDefaultTerms = ({ surveyType }) => ({ type: surveyType }),
}: Readonly<{ getDefaultTerms?: FromProps<Typed, object> }>) =>
  byIdData({
    collection: COLLECTIONS_NAMES.SURVEYS,
    propName: "survey",
    publicationName: "surveys/surveys#byId",
    idPropName: "surveyId",
    propsToWatch: ["surveyId"],
    getDefaultTerms,
    shouldBlock: true,
    enableLogging: true,
  });
