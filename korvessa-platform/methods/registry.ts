import type { MethodInvocation } from "korvessa-platform/methods/invocation";

/** A method as a client reaches it. What comes in `params` is unchecked. */
export type MethodBody = (this: MethodInvocation, ...params: unknown[]) => unknown;

const methods = new Map<string, MethodBody>();

export function registerMethod(name: string, body: MethodBody): void {
  if (methods.has(name)) throw new Error(`There is already a method named "${name}"`);
  methods.set(name, body);
}

export const methodNames = (): string[] => [...methods.keys()];
export const findMethod = (name: string): MethodBody | undefined => methods.get(name);
