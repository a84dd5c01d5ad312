import type { Scope } from "korvessa-utilities/common/scoped";

declare global {
  /** What the server has found out about the page; absent in the phone app, whose page comes from the phone. */
  var korvessaPage:
    | Readonly<{
        /** The community of the address; absent when it has none. */
        scope?: Scope;
      }>
    | undefined;
}
