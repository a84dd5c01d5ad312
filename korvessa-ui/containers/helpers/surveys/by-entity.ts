/*
 * Subscribes to the instance of a survey for one entity and then finds it with the very same
 * terms, so what the browser picks matches what was asked for. The view gets nothing until the
 * subscription has loaded; after that `surveyInstance` is undefined if no record fits.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type { CommunityProps, RecordIn } from "korvessa-ui/containers/helpers/container";
import { composeWithTracker } from "korvessa-ui/util/compose/compose-with-tracker";
import type { OnData } from "korvessa-ui/util/compose/compose-with-tracker";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { subscribe } from "korvessa-utilities/lib/ddp/subscribe";

type Text = string | null | undefined;

type Needed = CommunityProps &
  Readonly<{
    survey?: Readonly<{ _id: string }> | null | undefined;
    surveyId?: Text;
    entityId?: Text;
    entityCollectionName?: Text;
  }>;

type Added = Readonly<{ surveyInstance: RecordIn<"surveys-instances"> | undefined }>;

/** Brings a survey as it is asked about one meeting, organisation or page. */
export const surveyInstanceByEntity = () =>
  composeWithTracker(
    (props: Needed, onData: OnData<Added>) => {
      const { survey, communityId, entityId, entityCollectionName } = props;
      // A survey given as a record wins over `surveyId`: with `survey._id` "a" and `surveyId` "b"
      // the term is "a".
      const terms = { surveyId: survey?._id ?? props.surveyId, communityId, entityId, entityCollectionName };
      if (subscribe("surveys/surveysInstances#byEntity", terms).isLoading()) return;
      onData(null, { surveyInstance: getCollection(COLLECTIONS_NAMES.SURVEYS_INSTANCES).findOne(terms) });
    },
    { propsToWatch: ["survey", "surveyId", "communityId", "entityId", "entityCollectionName"] },
  );
