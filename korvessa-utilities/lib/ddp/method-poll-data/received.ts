import { keepDocuments } from "korvessa-utilities/lib/keep-documents";

type Receive = (terms: object, result: unknown) => void;

const receivers = new Map<string, Receive>();

/** Says what becomes of a method's answers, when they are not documents by the names of their collections. */
export function receiveAnswersOf(methodName: string, receive: Receive): void {
  receivers.set(methodName, receive);
}

export function receive(methodName: string, terms: object, result: unknown): void {
  const own = receivers.get(methodName);
  if (own) own(terms, result);
  else keepDocuments(result);
}
