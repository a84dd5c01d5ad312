import { adds } from "korvessa-ui/util/compose/composer";
import { stringToObject, updateHash } from "korvessa-utilities/common/url/query-string-helper";
import { useEffect } from "korvessa-vendor/react";

type Position = Readonly<{ skip?: number | undefined }>;

/** Keeps a list's position in the page's address, where the list finds it again. */
const urlEncodable = ({ callerName }: Readonly<{ callerName: string }>) =>
  adds(`urlEncodable:${callerName}`, ({ skip = 0 }: Position) => {
    useEffect(() => {
      if (Number(stringToObject(window.location.hash)["skip"] ?? 0) !== skip) updateHash({ skip });
    }, [skip]);
    return {};
  });

export default urlEncodable;
