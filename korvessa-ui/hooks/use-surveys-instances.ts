/*
 * Subscribes to survey instances and reads them from the local collection, either a single one by
 * its id or those of an entity. The first tracker starts the subscription and reports whether it
 * is loading; the second depends on that answer and queries the collection once loading is over.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type { FieldChoice } from "korvessa-platform/documents/types";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { SUBSCRIBE_DEFAULT_EXPIRES } from "korvessa-utilities/constants/performance";
import { subscribeExpireIn } from "korvessa-utilities/lib/ddp/subscribe-expire-in";
import { RegEx } from "korvessa-vendor/simpl-schema/patterns";

type Wanted = Readonly<{
  surveyType?: string | undefined;
  /** Without it all of the entity. */
  surveyInstanceId?: string | null | undefined;
  communityId?: string | null | undefined;
  entityId?: string | null | undefined;
  entityCollectionName?: string | undefined;
  shouldFetchAttributeData?: boolean | undefined;
  isClosed?: boolean | undefined;
  /** Brings what `getPath` of a single one needs, where its place is not on the page. */
  withPlace?: boolean | undefined;
}>;

/** Surveys and polls as they are asked about one meeting, organisation or page. */
export function useSurveysInstances(
  {
    surveyType,
    surveyInstanceId,
    communityId,
    entityId,
    entityCollectionName,
    shouldFetchAttributeData,
    isClosed,
    withPlace,
  }: Wanted,
  { fields }: Readonly<{ fields?: FieldChoice }> = {},
) {
  const entity = { communityId, entityId, entityCollectionName };
  // Lists the plain values instead of the entity object, which is new at each render and would
  // make both trackers start over every time.
  const dependencies = [surveyType, surveyInstanceId, communityId, entityId, entityCollectionName];
  // An id of the wrong form is never sent to the server: the hook reports that nothing is loading,
  // and the second tracker merely looks for that id locally.
  const isLoading = useTracker(() => {
    // An address may name anything.
    if (surveyInstanceId && !RegEx.Id.test(surveyInstanceId)) return false;
    // The id wins over the entity: with one, the subscription is surveys/surveysInstances#byId and
    // the entity's values are not sent; null, undefined or an empty id leads to #byEntity.
    const [name, terms] = surveyInstanceId
      ? (["byId", { id: surveyInstanceId, withPlace }] as const)
      : (["byEntity", { ...entity, surveyType, isClosed }] as const);
    return subscribeExpireIn(SUBSCRIBE_DEFAULT_EXPIRES, `surveys/surveysInstances#${name}`, {
      ...terms,
      shouldFetchAttributeData,
    }).isLoading();
  }, [...dependencies, isClosed, shouldFetchAttributeData, withPlace]);
  const surveyInstances = useTracker((): RecordIn<"surveys-instances">[] => {
    // Records that are already in the collection are held back until the subscription is ready, so
    // callers never see a partly filled list.
    if (isLoading) return [];
    const selector = surveyInstanceId ? { _id: surveyInstanceId } : entity;
    return getCollection(COLLECTIONS_NAMES.SURVEYS_INSTANCES)
      .find(selector, fields && { fields })
      .fetch();
  }, [...dependencies, isLoading]);
  return { surveyInstances, isLoading };
}
