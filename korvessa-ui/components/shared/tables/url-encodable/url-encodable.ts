import { adds } from "korvessa-ui/util/compose/composer";
import {
  HASH_PREFIX_FORMAT,
  replaceHash,
  stringToObject,
  updateQuery,
} from "korvessa-utilities/common/url/query-string-helper";
import { useEffect } from "korvessa-vendor/react";

type Position = Readonly<{ skip?: number | undefined }>;

/** Keeps a list's position in the page's address, where the list finds it again. */
const urlEncodable = ({ callerName }: Readonly<{ callerName: string }>) =>
  adds(`urlEncodable:${callerName}`, ({ skip = 0 }: Position) => {
    useEffect(() => {
      const { hash } = window.location;
      if (Number(stringToObject(hash)["skip"] ?? 0) === skip) return;
      replaceHash(updateQuery(hash || `${HASH_PREFIX_FORMAT}?`, { skip }));
    }, [skip]);
    return {};
  });

export default urlEncodable;
