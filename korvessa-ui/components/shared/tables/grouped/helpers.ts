/** The id of an item's element, by which lists find it again. */
export const getRowId = ({ _id }: Readonly<{ _id: string }>): string => `item-${_id}`;
