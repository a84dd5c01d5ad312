import {
  isFilepickerUrl,
  OFFLINE_CACHE_EXPIRE,
  transformUrlForCaching,
} from "korvessa-utilities/common/offline";

export type Resource = Readonly<{ url: string }>;

/** How a phone asks for a file that it is to keep. */
export type CacheEntry = Resource &
  Readonly<{
    originalUrl: string;
    headers: Readonly<Record<string, string>>;
  }>;

const NO_HEADERS: CacheEntry["headers"] = {};
const KEEP_HEADERS: CacheEntry["headers"] = { "Cache-Control": `max-age=${OFFLINE_CACHE_EXPIRE}` };

/** The file service is told by the address how long its files are good, all others by a header. */
export const transformResourcesForCaching = ({
  resources,
}: Readonly<{ resources: readonly Resource[] }>): CacheEntry[] =>
  resources.map((resource) => ({
    ...resource,
    url: transformUrlForCaching(resource.url),
    originalUrl: resource.url,
    headers: isFilepickerUrl(resource.url) ? NO_HEADERS : KEEP_HEADERS,
  }));
