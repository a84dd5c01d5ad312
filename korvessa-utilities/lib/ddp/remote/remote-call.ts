import { ServerConnection } from "korvessa-platform/client/connection";
import type { CallCallback } from "korvessa-platform/client/calls";
import { isServer } from "korvessa-platform/environment";
import { MethodError } from "korvessa-platform/errors";
import { setting, settings } from "korvessa-platform/settings";
import { _console } from "korvessa-utilities/common/console";

/** Another server of the platform. Its secret goes with each call and is never logged. */
export type Service = Readonly<{ url: string | undefined; secret: string | undefined }>;

const ANSWERS_WITHIN_MS = 30_000;
const NO_ANSWER = "no-answer";

const textOrNothing = (value: unknown): string | undefined =>
  typeof value === "string" && value !== "" ? value : undefined;

export const jobsService: Service = {
  url: textOrNothing(settings.public["jobsAppUrl"]),
  secret: textOrNothing(setting("jobsSecretKey")),
};

export const accountRegistry: Service = {
  url: textOrNothing(settings.public["hypervisorApiHost"]),
  secret: textOrNothing(setting("hypervisorApiSecretKey")),
};

type ServiceCallOptions = Readonly<{
  /** Names the call wherever it is repeated, so that the other server carries it out once. */
  key?: string;
  /** Ends the waiting. */
  signal?: AbortSignal;
}>;

/** Calls a method of another server over a connection of its own. Without an address nothing is called. */
export async function callService(
  methodName: string,
  args: object,
  { url, secret }: Service,
  { key, signal }: ServiceCallOptions = {},
): Promise<unknown> {
  if (!isServer) return undefined;
  if (!secret) throw new Error("No security information provided to remote call");
  if (!url) {
    _console.warn("The service URL is missing from the public settings and the method will not be called", {
      methodName,
      args,
    });
    _console.trace();
    return undefined;
  }
  signal?.throwIfAborted();
  const connection = new ServerConnection(url);
  let late: ReturnType<typeof setTimeout> | undefined;
  try {
    return await Promise.race([
      connection.callAsync(methodName, [{ secretKey: secret, ...args }], { key }),
      new Promise((_, reject) => {
        const tooLate = () => reject(new MethodError(NO_ANSWER, `${url} has not answered ${methodName}`));
        late = setTimeout(tooLate, ANSWERS_WITHIN_MS);
        signal?.addEventListener("abort", () => reject(signal.reason), { once: true });
      }),
    ]);
  } catch (error) {
    if (signal?.aborted) throw error;
    // What a job works with can be a code that signs somebody in.
    const told = JSON.stringify(args, (name, value: unknown) => (name === "params" ? undefined : value));
    _console.error(`Error in remote call of method ${methodName} of ${url} with args ${told}:`, error);
    throw error;
  } finally {
    clearTimeout(late);
    connection.disconnect();
  }
}

/** The same with a callback, which is not called when there is no address. */
export function remoteCall(
  methodName: string,
  args: object,
  url: string | undefined,
  secret: string | undefined,
  callback?: CallCallback,
): void {
  if (!isServer) return;
  if (!secret) throw new Error("No security information provided to remote call");
  callService(methodName, args, { url, secret }).then(
    (result) => {
      if (url) callback?.(undefined, result);
    },
    (error: unknown) => callback?.(error),
  );
}

export const remoteJobsCall = (methodName: string, args: object = {}, callback?: CallCallback): void =>
  remoteCall(methodName, args, jobsService.url, jobsService.secret, callback);

export const remoteHypervisorApiCall = (
  methodName: string,
  args: object = {},
  callback?: CallCallback,
): void => remoteCall(methodName, args, accountRegistry.url, accountRegistry.secret, callback);
