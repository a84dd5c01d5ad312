import moment from "korvessa-utilities/common/dates";
import type {} from "korvessa-utilities/lib/offline/database/offline-database";

const SUFFIX = "-lastSynced";

/** How much the device keeps of the event, and since when; nothing where it keeps nothing. */
export async function getOfflineInfo(): Promise<string | undefined> {
  const { collectionStores, configStore } = globalThis;
  if (!collectionStores?.["pages"] || !configStore) return undefined;
  // The configuration holds other notes too, and times of collections that are no longer kept.
  const names = (await configStore.keys())
    .filter((key) => key.endsWith(SUFFIX))
    .map((key) => key.slice(0, -SUFFIX.length));
  const texts = names.map(async (name) => {
    const store = collectionStores[name];
    if (!store) return [];
    const [length, time] = await Promise.all([store.length(), configStore.getItem(`${name}${SUFFIX}`)]);
    return [`${length} ${name} (${moment(String(time)).format("YYYY-MM-DD HH:mm:ss")})`];
  });
  return (await Promise.all(texts)).flat().join(", ");
}
