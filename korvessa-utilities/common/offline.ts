import { isFields } from "korvessa-platform/ejson";
import { FILESTACK_BASE_URL } from "korvessa-utilities/constants/files";
import { serviceAddress } from "korvessa-utilities/constants/service-address";
import { table } from "korvessa-utilities/constants/table";

/** One year in seconds: so long phones keep what they have fetched for times without a connection. */
export const OFFLINE_CACHE_EXPIRE = "31556926";

const CACHE = `cache=expiry:${OFFLINE_CACHE_EXPIRE}`;

const LEGACY_DOMAIN = serviceAddress("legacyFiles", "www.filepicker.io");

/** The hosts from which uploads come, and how each is asked to let a file be kept. */
const HOSTS = table({
  FILEPICKER_IO: {
    domain: LEGACY_DOMAIN,
    toCached: (url: string) => url.replace("api/file", CACHE),
  },
  FILEPICKER_CONTENT_COM: {
    domain: FILESTACK_BASE_URL,
    toCached: (url: string) => url.replace(`${FILESTACK_BASE_URL}/`, () => `${FILESTACK_BASE_URL}/${CACHE}/`),
  },
});

export type FilepickerType = keyof typeof HOSTS;
const TYPES: readonly FilepickerType[] = ["FILEPICKER_IO", "FILEPICKER_CONTENT_COM"];

/** Which of the file service's hosts an address names. */
export const getFilepickerPattern = (url = ""): FilepickerType | undefined =>
  TYPES.find((type) => url.includes(HOSTS[type].domain));

export const isFilepickerUrl = (url?: string, filepickerType = getFilepickerPattern(url)): boolean =>
  filepickerType !== undefined;

/** The address under which a phone keeps one long-lived copy of a file; other addresses stay as they are. */
export const transformUrlForCaching = (url: string, filepickerType = getFilepickerPattern(url)): string =>
  filepickerType ? HOSTS[filepickerType].toCached(url) : url;

/** Why the server has sent nothing, when it says so. */
export const hasSkippedFetching = (answer: unknown): unknown =>
  isFields(answer) ? answer["skipType"] : undefined;
