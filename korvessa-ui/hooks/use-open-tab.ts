import { browserHistory } from "korvessa-ui/router/history";
import { textOf } from "korvessa-utilities/common/operation";
import { stringToObject, updateHash } from "korvessa-utilities/common/url/query-string-helper";
import { useEffect, useState } from "korvessa-vendor/react";

const PARAMETER = "tab";

/** What a link leads to on its page. */
type Query = ReturnType<typeof stringToObject>;

/**
 * Which tab of a page is open: the first one, until a link or the reader chooses another. The reader finds it again when
 * they reload the page or come back.
 */
export function useOpenTab(keys: readonly string[], findLinked?: (query: Query) => string | undefined) {
  const read = (hash: string): string | undefined => {
    const query = stringToObject(hash);
    return textOf(query, PARAMETER) ?? findLinked?.(query);
  };
  const [chosen, setChosen] = useState(() => read(window.location.hash));
  useEffect(() => {
    const { pathname } = window.location;
    return browserHistory.listen(({ location }) => {
      const linked = location.pathname === pathname ? read(location.hash) : undefined;
      if (linked) setChosen(linked);
    });
  });
  return {
    activeKey: keys.find((key) => key === chosen) ?? keys[0],
    onChange: (tab: string): void => {
      setChosen(tab);
      updateHash({ [PARAMETER]: tab });
    },
  };
}
