/*
 * Loads a community's added attributes by terms merged from the container's options and the view's
 * props. The same terms go to the subscription and to the query on the collection, so both must
 * understand them. Without a community nothing is subscribed to: a blocking container doesn't
 * answer, another answers without attributes.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type { CommunityProps, RecordIn } from "korvessa-ui/containers/helpers/container";
import { composeWithTracker } from "korvessa-ui/util/compose/compose-with-tracker";
import type { OnData } from "korvessa-ui/util/compose/compose-with-tracker";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { subscribe } from "korvessa-utilities/lib/ddp/subscribe";
import { omitBy, pick } from "korvessa-vendor/lodash";

type Choice = Readonly<{
  collectionName?: string;
  type?: string;
  isUsedForPrivateItems?: boolean;
  isEditable?: boolean;
  filters?: readonly object[];
}>;

type Added = Readonly<{ attributes?: RecordIn<"profiles-attributes">[] }>;

/**
 * Only these props are taken from the parent as terms; a new kind of choice must be added here
 * too.
 */
const CHOICES = ["collectionName", "type", "isUsedForPrivateItems", "isEditable", "filters"] as const;

/** Brings the fields that a community has added to its records. What the parent asks for counts more than the options. */
export const attributesByCollectionName = ({
  shouldBlock = false,
  ...options
}: Choice & Readonly<{ shouldBlock?: boolean }> = {}) =>
  composeWithTracker(
    (props: CommunityProps & Choice, onData: OnData<Added>) => {
      const { communityId } = props;
      if (!communityId) return shouldBlock ? undefined : onData(null, {});
      // Props that are undefined are removed, or they would wipe out the options when spread over
      // them: an option type of "text" survives a type of undefined, but gives way to "date".
      const given = omitBy(pick(props, CHOICES), (value) => value === undefined);
      const terms = { ...options, ...given, communityId };
      const isLoading = subscribe("profiles/attributes#byCollectionName", terms).isLoading();
      if (shouldBlock && isLoading) return;
      const attributes = getCollection(COLLECTIONS_NAMES.PROFILES_ATTRIBUTES)
        .findBy("collectionName", terms, { sort: { position: 1, name: 1 } })
        .fetch();
      onData(null, { attributes });
    },
    { propsToWatch: ["collectionName", "type", "filters"] },
  );

export default attributesByCollectionName;
