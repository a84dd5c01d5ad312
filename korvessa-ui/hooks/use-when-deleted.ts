import { getCollection } from "korvessa-platform/collection/registry";
import { useEffect, useEffectEvent } from "korvessa-vendor/react";

/** Calls back when the component goes because somebody has deleted its record, not when its reader leaves it. */
export function useWhenDeleted(
  collectionName: string,
  id: string | null | undefined,
  onDeleted: () => void,
): void {
  const tell = useEffectEvent(onDeleted);
  useEffect(() => {
    const isThere = (): boolean => getCollection(collectionName).findOne(id) !== undefined;
    if (!id || !isThere()) return undefined;
    return () => {
      // What is left stays in the browser until the server has heard of it.
      if (!isThere()) tell();
    };
  }, [collectionName, id]);
}
