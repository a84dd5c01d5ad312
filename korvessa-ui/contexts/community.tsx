import type { Collections } from "korvessa-platform/collection/registry";
import { getCollection } from "korvessa-platform/collection/registry";
import { useScope } from "korvessa-ui/hooks/use-scope";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { createContext, useState } from "korvessa-vendor/react";
import type { PropsWithChildren } from "korvessa-vendor/react";

export type Community = Collections["communities"]["record"];

/** The community of the page; it may not have arrived yet. */
export const CommunityContext = createContext<Readonly<{ community: Community | undefined }> | null>(null);

/** Provides the scope's community. Until another one has arrived, the last one stays. */
export function CommunityContextProvider({ children }: PropsWithChildren) {
  const { communityId } = useScope();
  const found = useTracker(
    () => (communityId ? getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne(communityId) : undefined),
    [communityId],
  );
  const [last, setLast] = useState(found);
  if (found && found !== last) setLast(found);
  return <CommunityContext value={{ community: found ?? last }}>{children}</CommunityContext>;
}
