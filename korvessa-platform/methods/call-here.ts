import { MethodError } from "korvessa-platform/errors";
import { innerInvocation, runFor } from "korvessa-platform/methods/invocation";
import { findMethod } from "korvessa-platform/methods/registry";

/**
 * Runs a method in this process, on behalf of whoever called the code that asks for it: on the server for
 * real, in the browser as a part of the simulation under way. Answers and throws what the method does.
 */
export function callHere(name: string, params: readonly unknown[]): unknown {
  const method = findMethod(name);
  if (!method) throw new MethodError(404, `Method "${name}" not found`);
  const invocation = innerInvocation();
  return runFor(invocation, () => method.apply(invocation, [...params]));
}
