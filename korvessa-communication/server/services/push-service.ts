import type { Scope } from "korvessa-utilities/common/scoped";

/** What appears on phones. Several readers who get the same share one message. */
export type PushMessage = Readonly<{
  /** The app as the service knows it, and the key that lets us send to it. */
  app: Readonly<{ appId: string; apiKey: string }>;
  playerIds: readonly string[];
  subject: string;
  content: string;
  /** What opens when somebody taps it. */
  url: string;
  /** In which event that is: a phone app can show several. Others' sites are in none. */
  scope: Scope | undefined;
  imageUrl?: string | undefined;
  /** The same for each attempt, so that a service that knows it sends nothing twice. */
  key: string;
}>;

export type Device = Readonly<{
  deviceOS?: string;
  deviceType?: string;
  deviceModel?: string;
  language?: string;
  sessionCount?: string;
}>;

/** The outside service that reaches phones. */
export type PushService = Readonly<{
  /**
   * Answers the id under which the service tells what has become of the message; nothing when none of the phones takes
   * messages any more.
   */
  send(message: PushMessage): Promise<string | undefined>;
  describeDevice(app: PushMessage["app"], playerId: string): Promise<Device>;
}>;

let service: PushService | undefined;

/** Without a service nothing goes to phones, and no log says that it did. */
export const findPushService = (): PushService | undefined => service;

export const usePushService = (given: PushService | undefined): void => {
  service = given;
};
