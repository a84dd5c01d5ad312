/*
 * Subscribes to one person's credits and reads them from the local collection once the
 * subscription is ready. Until then the result is marked as loading and its list is empty, so a
 * caller can tell waiting from nothing earned.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import type { Sort } from "korvessa-utilities/constants/filter-targets";
import { subscribe } from "korvessa-utilities/lib/ddp/subscribe";

type Terms = Readonly<{ personId: string; communityId: string; sortBy?: readonly Sort[] | undefined }>;

type Credits = Readonly<{ isLoading: boolean; credits: RecordIn<"ceu-credits">[] }>;

/**
 * One shared array: a fresh one as the default would be a new dependency at each render.
 */
const AS_THEY_COME: readonly Sort[] = [];

/** What somebody has earned for their further education. */
export const useCeuCreditList = ({ personId, communityId, sortBy = AS_THEY_COME }: Terms): Credits =>
  useTracker(() => {
    // An empty sort is left out of the terms, which serve both the subscription and the local
    // query.
    const terms = { personId, communityId, ...(sortBy.length > 0 && { sortBy: [...sortBy] }) };
    if (subscribe("meetings/ceuCredits#byPersonId", terms).isLoading())
      return { isLoading: true, credits: [] };
    const credits = getCollection(COLLECTIONS_NAMES.CEU_CREDITS).findBy("personId", terms).fetch();
    return { isLoading: false, credits };
  }, [personId, communityId, sortBy]);
