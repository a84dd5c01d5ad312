/** A label's name in the label's colour, mixed with the text's own so that it can be read on every ground. */
export const LabelName = ({ name, color }: Readonly<{ name: string; color?: string | null | undefined }>) => (
  <span
    className="label-name"
    style={color ? { color: `color-mix(in srgb, ${color} 60%, currentcolor)` } : undefined}
  >
    {name}
  </span>
);
