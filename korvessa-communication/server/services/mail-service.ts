import { mkdirSync, writeFileSync } from "node:fs";
import { resolve } from "node:path";
import { randomId } from "korvessa-platform/random";
import { setting } from "korvessa-platform/settings";
import { currentStore } from "korvessa-platform/store/current";
import { noReplyAddress } from "korvessa-utilities/common/no-reply";
import { memberOf } from "korvessa-utilities/common/operation";
import { isDevelopment } from "korvessa-utilities/constants/environments";
import { encode } from "korvessa-vendor/html-entities";
import { createTransport } from "korvessa-vendor/nodemailer";

export type Mail = Readonly<{
  /** Stays the same when a mail is sent again because nobody knows whether it has arrived. */
  id: string;
  /** In whose name it comes, and where answers go. Without an address of its own it has the installation's. */
  sender: Readonly<{ name: string; address?: string | undefined; replyTo?: string | undefined }>;
  to: Readonly<{ name: string; address: string }>;
  subject: string;
  html: string;
  text: string;
}>;

/** So many mails are on their way at the same time. */
export const CONNECTIONS = 5;

const TIMEOUT = 30_000;

type Send = (mail: Mail) => Promise<void>;

function connectTo(address: string) {
  const { protocol, hostname, port, username, password } = new URL(address);
  const secure = protocol === "smtps:";
  return createTransport({
    pool: true,
    maxConnections: CONNECTIONS,
    host: hostname,
    port: Number(port) || (secure ? 465 : 587),
    secure,
    ...(username && { auth: { user: decodeURIComponent(username), pass: decodeURIComponent(password) } }),
    connectionTimeout: TIMEOUT,
    greetingTimeout: TIMEOUT,
    socketTimeout: 2 * TIMEOUT,
    disableFileAccess: true,
    disableUrlAccess: true,
  });
}

function sendBy(address: string): Send {
  const transport = connectTo(address);
  const from = noReplyAddress();
  return async ({ id, sender: { name, address = from, replyTo }, to, subject, html, text }) => {
    const messageId = `<${id}@${from.split("@").at(-1)}>`;
    // What cannot be delivered comes back to the installation, whoever has written it.
    const envelope = { from, to: to.address };
    const head = { messageId, envelope, from: { name, address }, to, ...(replyTo && { replyTo }) };
    await transport.sendMail({ ...head, subject, html, text });
  };
}

/** Keeps mails as pages in a folder beside the store. */
const keep: Send = ({ to, subject, html }) => {
  const folder = resolve(currentStore().folder, "mails");
  mkdirSync(folder, { recursive: true, mode: 0o700 });
  const file = resolve(folder, `${new Date().toISOString().replace(/\W/g, "-")}-${randomId()}.html`);
  writeFileSync(file, `<!-- To: ${encode(to.address)} -->\n${html}`, { mode: 0o600 });
  console.log(`No mail server is set. The mail "${subject}" to ${to.address} is kept in ${file}`);
  return Promise.resolve();
};

const refuse: Send = () =>
  Promise.reject(new Error("No mail can be sent: the setting mail.server names no mail server"));

const findServer = (): string | undefined => {
  const server = setting("mail.server");
  return typeof server === "string" && server !== "" ? server : undefined;
};

/** Whether mails leave this installation at all. */
export const hasMailServer = (): boolean => findServer() !== undefined;

/** Why the mail server does not let us in; nothing when it does. */
export async function findMailTrouble(): Promise<string | undefined> {
  const server = findServer();
  if (!server) return undefined;
  const transport = connectTo(server);
  try {
    await transport.verify();
    return undefined;
  } catch (error) {
    return error instanceof Error ? error.message : String(error);
  } finally {
    transport.close();
  }
}

function choose(): Send {
  const server = findServer();
  if (server) return sendBy(server);
  return isDevelopment() ? keep : refuse;
}

let send: Send | undefined;

/** Resolves when the mail server has taken the mail. */
export const sendMail: Send = (mail) => (send ??= choose())(mail);

/** What a failure means: this reader's server does not want the mail, or not now, or no mail gets out at all. */
export type MailFailure = "refused" | "later" | "unavailable";

/** By these codes a server speaks of the reader's address or mailbox, which may be over a limit of its own. */
const OF_READER = /^(?:552[ -](?!\d\.)|\d{3}[ -]\d\.(?:1\.(?:[1-6]|10)|2\.[1-4])\b)/;

const LIMIT = /limit|quota|hourly|daily|exceeded|throttl|too (?:fast|many)|unusual sending/i;
const SENDER = /sender|send as|send from|from address|relay|not verified/i;

const says = (error: unknown, words: RegExp): boolean => {
  const answer = String(memberOf(error, "response"));
  // Addresses and servers may be called anything.
  return words.test(answer.replace(/\S+[.@]\S+/g, "")) && !OF_READER.test(answer);
};

/** So a server says that this account has sent as much as it may in an hour or a day, whoever the reader is. */
export const isUsedUp = (error: unknown): boolean => says(error, LIMIT);

export function judgeMailError(error: unknown): MailFailure {
  const code = memberOf(error, "code");
  const isOfSender =
    (code === "EENVELOPE" && memberOf(error, "command") === "MAIL FROM") || says(error, SENDER);
  if ((code !== "EENVELOPE" && code !== "EMESSAGE") || isOfSender || isUsedUp(error)) return "unavailable";
  const answer = memberOf(error, "responseCode");
  return typeof answer === "number" && answer < 500 ? "later" : "refused";
}
