export const SET_META = "SET_META";

export type PageMeta = Readonly<{ id?: string; title?: string }>;

/** Tells the head of the document which page is shown. What is left out or empty stays as it was. */
export const setPageMeta = ({ id, title }: PageMeta) =>
  ({ type: SET_META, payload: { page: { id, title } } }) as const;

export type MetaAction = ReturnType<typeof setPageMeta>;
