import type { Document } from "korvessa-platform/documents/types";

/** Documents that are stored nowhere: a publication has worked them out for one reader. */
export class Made {
  constructor(
    readonly collectionName: string,
    readonly documents: readonly Document[],
  ) {}
}
