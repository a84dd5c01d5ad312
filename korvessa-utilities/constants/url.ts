/*
 * Each pattern is tried at every position of a text, so a long run of ordinary letters would be read again from
 * each of its letters. The look-behinds stop that: they refuse a start whose match could as well begin earlier.
 */

const WORD = String.raw`[a-z0-9\u00a1-\uffff]`;
const LABEL = String.raw`${WORD}+(?:-+${WORD}+)*`;

const USER = String.raw`(?=[^\s:@/])(?<![^\s:@/]:*)[^\s:@/]+(?::[^\s@/]*)?@`;

const PUBLIC_IP = [
  String.raw`(?<!\d)(?!(?:10|127|169\.254|192\.168|172\.(?:1[6-9]|2\d|3[01]))\.)`,
  String.raw`(?:22[0-3]|2[01]\d|1\d\d|[1-9]\d?)`,
  String.raw`(?:\.(?:25[0-5]|2[0-4]\d|1?\d?\d)){2}`,
  String.raw`\.(?:25[0-4]|2[0-4]\d|1\d\d|[1-9]\d?)(?!\d)`,
].join("");

const HOST_NAME = String.raw`(?=${WORD})(?<!${WORD}(?:\.|-*))(?:${LABEL}\.)+[a-z\u00a1-\uffff]{2,}\.?`;

const TAIL = String.raw`[/?#][a-z0-9\-._~:/?#[\]@!$&'()*+,;%=]*`;

/** A web address, in a scheme of the web or in none, on a public host. */
export const URL_REGEX = new RegExp(
  `(?:(?:https?|ftp)://)?(?:${USER})?(?:${PUBLIC_IP}|${HOST_NAME})(?::\\d{2,5})?(?:${TAIL})?`,
  "gim",
);

/** Names of software such as "Node.js" are none. */
const TOP_LEVEL_DOMAIN = [
  "(?!js)[a-z]{2}|aero|arpa|biz|com|coop|edu|gov|info|int|jobs|mil|museum|name|nato|net|org|pro|travel|local",
  "internal|xyz|app|cloud|dev|digital|events|live|online|tech",
].join("|");

/** What somebody types as an address; the rich-text editor makes it a link. */
export const URL_REGEX_SOFT = new RegExp(
  [
    String.raw`(((?<![a-z])[a-z]+:\/\/)?((?<![a-z0-9\-]\.?)([a-z0-9\-]+\.)+(${TOP_LEVEL_DOMAIN}))(:[0-9]{1,5})?`,
    String.raw`(\/[a-z0-9_\-.~]+)*(\/[a-z0-9_\-.]*(\?[a-z0-9+_\-.%=&;]*)?|\?[a-z0-9+_\-.%=&;]+)?`,
    String.raw`(#[a-zA-Z0-9!$&'()*+.=-_~:@/?]*)?)(?=\W|$)`,
  ].join(""),
  "gi",
);

const MAIL_NAME = "[a-z0-9.!#$%&'*+/=?^_`{|}~-]";
const MAIL_LABEL = "[a-z0-9](?:[a-z0-9-]{0,61}[a-z0-9])?";

export const EMAIL_REGEX = new RegExp(
  String.raw`(?<!${MAIL_NAME})${MAIL_NAME}+@${MAIL_LABEL}(?:\.${MAIL_LABEL})*`,
  "gim",
);
