/**
 * Draws a browser option that shows name and reports value.
 */
type Props = Readonly<{ name: string; value: string | number; "data-cy"?: string | undefined }>;

export const Option = ({ name, ...rest }: Props) => <option {...rest}>{name}</option>;
