/** What would end the text of an address before its end. */
const escaped = (text: string): string =>
  text.replace(/["\\\n\r\f]/g, (sign) => `\\${sign.charCodeAt(0).toString(16)} `);

/** An address as a style sheet has it. Where there is none, there is none in the sheet. */
export const url = <Address extends string | null | undefined>(value: Address): Address | string =>
  value ? `url("${escaped(value)}")` : value;
