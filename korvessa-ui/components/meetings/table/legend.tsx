/**
 * Draws a row with a colour and a name for each label it is given, in the given order.
 */
type Props = Readonly<{
  /**
   * Rows are keyed by _id, so labels may share a name or a colour.
   */
  labels: readonly Readonly<{ _id: string; name?: string | undefined; color?: string | undefined }>[];
}>;

/** What the colours of a printed agenda mean. */
export const Legend = ({ labels }: Props) => (
  <ul className="print-legend">
    {labels.map(({ _id, name, color }) => (
      <li key={_id}>
        <span className="print-legend_track" style={{ backgroundColor: color }} />
        <span className="print-legend_name">{name}</span>
      </li>
    ))}
  </ul>
);

export default Legend;
