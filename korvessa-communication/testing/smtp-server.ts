import { createServer, type Socket } from "node:net";

export type ReceivedMail = Readonly<{ id: string; from: string; to: string; source: string; text: string }>;

/** A mail server's answer to the recipient or the text of a mail; nothing when it takes it. */
type Objection = (recipient: string) => string | undefined;

const END = "\r\n.\r\n";
const addressIn = (line: string): string => /<([^>]*)>/.exec(line)?.[1] ?? "";

/** The readable text of a mail's source, whose lines are broken and whose signs are coded. */
const decodeText = (source: string): string =>
  source
    .replace(/=\r\n/g, "")
    .replace(/(?:=[0-9A-F]{2})+/g, (coded) => Buffer.from(coded.replaceAll("=", ""), "hex").toString());

/** A mail server for tests. It speaks the protocol and keeps what it gets. */
export class SmtpServer {
  readonly mails: ReceivedMail[] = [];
  /** Why it takes no mails from us at all. */
  complaint: string | undefined;
  /** Asked at each recipient, and once more when the mail's text is there. */
  objectTo: Objection = () => undefined;
  objectToText: Objection = () => undefined;
  /** Takes this many further mails and leaves all others without an answer. */
  patience = Infinity;

  private constructor(
    readonly port: number,
    readonly close: () => void,
  ) {}

  static async start(): Promise<SmtpServer> {
    const sockets = new Set<Socket>();
    const server = createServer((socket) => {
      sockets.add(socket);
      socket.on("close", () => sockets.delete(socket));
      socket.on("error", () => socket.destroy());
      opened.#serve(socket);
    });
    await new Promise<void>((resolve) => server.listen(0, "127.0.0.1", resolve));
    const address = server.address();
    const port = typeof address === "object" && address ? address.port : 0;
    const opened = new SmtpServer(port, () => {
      server.close();
      for (const socket of sockets) socket.destroy();
    });
    return opened;
  }

  get address(): string {
    return `smtp://127.0.0.1:${this.port}`;
  }

  /** How often each mail has come, by its recipient. */
  countByRecipient(): Map<string, number> {
    const counts = new Map<string, number>();
    for (const { to } of this.mails) counts.set(to, (counts.get(to) ?? 0) + 1);
    return counts;
  }

  #serve(socket: Socket): void {
    let buffer = "";
    let isText = false;
    let from = "";
    let to = "";
    const say = (line: string) => void socket.write(`${line}\r\n`);
    const hear = (line: string): void => {
      const command = line.slice(0, 4).toUpperCase();
      if (command === "EHLO" || command === "HELO" || command === "NOOP") say("250 at your service");
      else if (command === "MAIL") {
        from = addressIn(line);
        if (this.patience-- > 0) say(this.complaint ?? "250 go on");
      } else if (command === "RCPT") {
        to = addressIn(line);
        say(this.objectTo(to) ?? "250 known here");
      } else if (command === "DATA") {
        isText = true;
        say("354 speak");
      } else if (command === "RSET") say("250 forgotten");
      else if (command === "QUIT") socket.end("221 bye\r\n");
      else say("502 what?");
    };
    socket.on("data", (data) => {
      buffer += data.toString();
      for (let end = 0; end >= 0;) {
        const mark = isText ? END : "\r\n";
        end = buffer.indexOf(mark);
        if (end < 0) return;
        const piece = buffer.slice(0, end);
        buffer = buffer.slice(end + mark.length);
        if (!isText) {
          hear(piece);
          continue;
        }
        isText = false;
        const objection = this.objectToText(to);
        const source = piece.replaceAll("\r\n..", "\r\n.");
        const id = /^message-id: (.*)$/im.exec(source)?.[1] ?? "";
        if (!objection) this.mails.push({ id, from, to, source, text: decodeText(source) });
        say(objection ?? "250 taken");
      }
    });
    say("220 test");
  }
}
