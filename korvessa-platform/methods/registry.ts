import type { MethodInvocation } from "korvessa-platform/methods/invocation";

/** A method as a client reaches it. What comes in `params` is unchecked. */
export type MethodBody = (this: MethodInvocation, ...params: unknown[]) => unknown;

export type Promptness = Readonly<{
  /**
   * It answers at once and has no effect but what it writes: so it can begin before it is known whether the call is a
   * repeated one. On PostgreSQL that spares each call a message.
   */
  isPrompt?: boolean | undefined;
}>;

type Traits = Promptness &
  Readonly<{
    /** What it does holds for its connection. A repeated call may come over another one: it is carried out there too. */
    isOfConnection?: boolean | undefined;
  }>;

const methods = new Map<string, MethodBody>();
const prompt = new Set<string>();
const ofConnection = new Set<string>();

export function registerMethod(
  name: string,
  body: MethodBody,
  { isPrompt, isOfConnection }: Traits = {},
): void {
  if (methods.has(name)) throw new Error(`There is already a method named "${name}"`);
  methods.set(name, body);
  if (isPrompt) prompt.add(name);
  if (isOfConnection) ofConnection.add(name);
}

export const methodNames = (): string[] => [...methods.keys()];
export const isPromptMethod = (name: string): boolean => prompt.has(name);
export const isMethodOfConnection = (name: string): boolean => ofConnection.has(name);
export const findMethod = (name: string): MethodBody | undefined => methods.get(name);
