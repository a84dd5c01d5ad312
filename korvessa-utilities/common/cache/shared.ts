/** Loading this module, which only servers do, lets all their processes see the entries of shared caches. */
import { SharedCache } from "korvessa-platform/shared-cache/shared-cache";
import { useSharedCacheStore } from "korvessa-utilities/common/cache";

useSharedCacheStore((name, options) => new SharedCache(name, options));
