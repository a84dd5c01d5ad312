import { clone } from "korvessa-platform/ejson";
import { MethodError } from "korvessa-platform/errors";
import { outbox } from "korvessa-platform/jobs/outbox";
import { toCallerError } from "korvessa-platform/methods/caller-error";
import { Invocation, runFor } from "korvessa-platform/methods/invocation";
import type { MethodContext } from "korvessa-platform/methods/invocation";
import { findMethod, isMethodOfConnection, isPromptMethod } from "korvessa-platform/methods/registry";
import { answerOnce } from "korvessa-platform/methods/repeated-calls";

/** Runs a client's call. It fails with a `MethodError` only, whose three members may go to the client. */
export async function callMethod(
  name: string,
  params: readonly unknown[],
  context: MethodContext,
): Promise<unknown> {
  const method = findMethod(name);
  if (!method) throw new MethodError(404, `Method "${name}" not found`);
  const isPrompt = isPromptMethod(name);
  // A store of several machines may have a call begin anew: each time it knows only what the client has sent.
  const run = () => {
    const invocation = new Invocation(context);
    return outbox.during(() => {
      const result = runFor(invocation, () => method.apply(invocation, clone([...params])));
      if (isPrompt && result instanceof Promise)
        throw new Error(`The method "${name}" has not answered at once`);
      return result;
    });
  };
  const where = `method "${name}"`;
  try {
    if (context.key === undefined || isMethodOfConnection(name)) return await run();
    return await answerOnce(
      { name, isPrompt, userId: context.userId, key: context.key, unblock: () => context.unblock() },
      run,
      where,
    );
  } catch (error) {
    throw toCallerError(error, where);
  }
}
