type Identified = Readonly<{ _id?: string | undefined }>;

/** The records without the one that has the same id. */
const without = <Item extends Identified>(records: readonly Item[], record: Identified): Item[] =>
  records.filter(({ _id }) => _id !== record._id);

export default without;
